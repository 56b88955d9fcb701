#pragma once

#include <functional>
#include <vector>

#include "Core/Record.h"
#include "Stage/Color.h"
#include "Stage/Component.h"
#include "Stage/Input/Pointer.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class EditableText;
class ScrollView;

}

// Components that show and hide things as a page is scrolled.
namespace Lark::Controls {

// Fades graphics in and out, or changes their colours, when its screen says that a point was passed.
class OnScrollFader : public Stage::Component {
public:
    static MemberTable const& Members();

    // A graphic with a point of its own.
    struct ObjectToFade {
        Handle<Stage::Graphic> Image;
        float FadeInPosition = 0;
        float FadeDuration = 0;
        float FadeInAlpha = 1;
        bool FadeIn = false; // Its present state.
        Stage::TweenPtr Movement;

        static MemberTable const& Members();
    };

    void SetFade(bool fadeIn, std::function<void()> const& onComplete = {}); // Called once for each graphic.
    void SetFadeInstant(bool fadeIn);
    void Reset();
    void ResetFadeObjects();
    void SetFadersBasedOnPosition(float position);

private:
    std::vector<Handle<Stage::Graphic>> _imagesToFade;
    std::vector<Handle<Stage::Graphic>> _imagesToColor;
    std::vector<ObjectToFade> _objectsToFade;
    float _fadeDuration = 0;
    float _fadeInAlpha = 1;
    float _fadeOutAlpha = 0;
    float _colorSwapDuration = 0; // 0 = at once.
    Stage::Color _fadeInColor;
    Stage::Color _fadeOutColor;
    bool _isFadedIn = false;
    std::vector<Stage::TweenPtr> _fades;
};

// The scrollbar of a large text field. It shows while the text grows or moves.
class FadingScrollbar : public Stage::Component {
public:
    static MemberTable const& Members();

    void AnimateScrollbarStateChange(bool isVisible);

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    void OnTextChanged();
    void OnScrollValueChanged() { ShowForAWhile(); }
    void ShowForAWhile();

    Handle<Stage::EditableText> _inputField;
    Handle<Stage::Graphic> _scrollbarBG;
    Handle<Stage::Graphic> _scrollbarHandle;
    int _fadeOutDelay = 1; // Seconds.
    float _fadeDuration = 0.2f;
    float _cachedHeight = 0;
    double _tweenStartTime = 0; // 0 = it is hidden, or about to be.
    Stage::TweenSlot _backgroundFade;
    Stage::TweenSlot _handleFade;
};

// Hides a bar while a page is scrolled down, and shows it as soon as it is scrolled up. From top on, where 1 is the very
// top of the page, it stays.
template<typename Bar>
void HideWhileScrolling(Bar& bar, Stage::PointerEvent const& drag, float pagePosition, float top)
{
    constexpr float DragTreshold = 10; // Pixels since the last step.
    if (drag.Delta.Y > DragTreshold && pagePosition < top)
        bar.Hide();
    else if (drag.Delta.Y < 0)
        bar.Show();
}

// Moves a bar out of the way while the page is scrolled down, and back as soon as it is scrolled up. It gets the drags of
// the scroll view on its node.
class ScrollToHideElement : public Stage::Component, public Stage::DragHandler {
public:
    static MemberTable const& Members();

    void OnDrag(Stage::PointerEvent& event) override;
    void Show();
    void Hide();

private:
    enum class TweenState { Idle, Showing, Hiding };

    void MoveTo(TweenState state, Stage::Vec2 position, Stage::Ease ease);

    Handle<Stage::Node> _rect;
    Handle<Stage::ScrollView> _scrollRect;
    float _animDuration = 0.25f;
    Stage::Vec2 _showPos;
    TweenState _tweenState = TweenState::Idle;
    Stage::TweenSlot _movement;
};

}
