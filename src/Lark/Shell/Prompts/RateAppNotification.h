#pragma once

#include <string_view>

#include "Core/Event.h"
#include "Core/ViewInterfaces.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {
class CanvasGroup;
class Label;
class StateAnimator;
}

namespace Lark::Shell {

// Asks whether the golfer enjoys Lark, and then for a rating or for what is wrong.
class RateAppNotification final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static void Open();

    // It has closed, so the next prompt may be shown.
    static inline Event<> OnClosed;

    void OnClick_Agree();
    void OnClick_Decline();
    void OnClick_Dismiss();

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { OnClick_Dismiss(); }

    static MemberTable const& Members();

private:
    enum class State { Initial = 0, Feedback = 1, RateApp = 2 };
    static constexpr float SlideWidth = 1080;

    void SetState(State state);
    void ShowState();
    void Close(std::string_view firstChoice, std::string_view secondChoice, bool tellOthers = true);

    Handle<Stage::CanvasGroup> _group;
    Handle<Stage::CanvasGroup> _backButtonGroup;
    Handle<Stage::Node> _popup;
    Handle<Stage::Node> _content;
    Handle<Stage::Node> _oldContent; // Slides out while the next question slides in.
    Handle<Stage::StateAnimator> _graphic;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _body;
    Handle<Stage::Label> _oldTitle;
    Handle<Stage::Label> _oldBody;
    Handle<Stage::Label> _agree;
    Handle<Stage::Label> _decline;
    float _contentAnimationTime = 0.25f;
    float _overshoot = 1.25f;
    float _startScale = 0.8f;
    float _endScale = 1;

    State _state = State::Initial;
    Stage::TweenSlot _fade;
    Stage::TweenSlot _backFade;
    Stage::TweenSlot _growth;
    Stage::TweenSlot _slide;
};

}
