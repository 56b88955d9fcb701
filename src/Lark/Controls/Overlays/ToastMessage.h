#pragma once

#include <string_view>

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Controls {

// A short message that appears, stays for a moment and disappears, animated by one curve. See
// resources/Controls/ToastMessage.xml.
class ToastMessage : public Stage::Component {
public:
    static MemberTable const& Members();

    // Shows the error if there is one, or else the term's text, or else its current text.
    void Show(std::string_view contentLocaliseKey, std::string_view error = {});
    void PlayAnimation();

private:
    Stage::AnimationCurve _animationCurve; // From hidden (0) to shown (1) over seconds.
    Handle<Stage::Label> _messageText;
    Handle<Stage::Node> _shownAnchor;
    Handle<Stage::Node> _hiddenAnchor;
    Handle<Stage::Node> _body;
    Stage::TweenSlot _movement;
};

// A toast for longer texts, whose duration depends on the text's length. See resources/Controls/FloatingToast.xml.
class FloatDrivenToastMessage : public Stage::Component {
public:
    static MemberTable const& Members();

    void Show(std::string_view contentLocaliseKey, std::string_view error = {});
    void PlayAnimation(float displayTime);

protected:
    void OnCreate() override;

private:
    Stage::Ease _easeIn = Stage::Ease::OutBack;
    Stage::Ease _easeOut = Stage::Ease::InBack;
    Handle<Stage::CanvasGroup> _canvasGroup;
    float _duration = 0.5f; // Of the animation in each direction.
    Handle<Stage::Label> _messageText;
    Handle<Stage::Node> _body;
    float _targetYPosition = 0;
    float _baseDisplayTime = 2;
    float _timePerCharacter = 0.05f;
    Stage::TweenSlot _movement;
};

// The line below a field that says what is wrong with it.
class ErrorMessageElement : public Stage::Component {
public:
    static MemberTable const& Members();

    void EnableErrorMessage(bool isEnabled);

private:
    float _animationTime = 0.3f;
    Handle<Stage::Label> _text;
    std::vector<Handle<Stage::Node>> _elementsToEnableWithError;
    std::vector<Handle<Stage::Node>> _elementsToDisableWithError;
    Stage::TweenSlot _fade;
};

}
