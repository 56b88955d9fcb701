#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Event.h"
#include "Stage/Component.h"
#include "Stage/Controls/Control.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Controls {

class FadeOverlayCutOut;

// A guided tour: a Controls/HintBubble that follows one control after the other, over a dimmer with a hole. Any
// navigation ends it. The bubble and the dimmer are children of this node, which covers the page.
class OnboardingBubble final : public Stage::Component {
public:
    static MemberTable const& Members();

    struct OnBoardingPhase {
        Handle<Stage::Node> Target; // May be set later.
        bool PointsUp = false; // The bubble stands below the target.
        Stage::Vec2 CutOutSize;
        Stage::Vec2 CutOutOffset;
        bool FadeDimmerOnTouch = false;
        std::string ContentTerm;
        std::string ButtonTerm;
        std::vector<Handle<Stage::Button>> DisableButtons;
        std::vector<Handle<Stage::Button>> ContinueButtons;
        std::vector<Handle<Stage::Button>> CustomActionButtons;

        static MemberTable const& Members();
    };

    Stage::ControlEvent<int> OnEnterPhase;
    Stage::ControlEvent<int> OnExitPhase;
    Stage::ControlEvent<bool> OnCustomAction; // True and false in turn, beginning with true in each phase.

    // In place of the template's, while no tour runs. Their buttons aren't listened to.
    void SetPhases(std::vector<OnBoardingPhase> phases) { _onBoardingPhases = std::move(phases); }
    void StartOnBoarding(std::function<void()> onComplete); // However the tour ends, it calls back once.
    void GoToNextPhase();
    void CleanUpOnboarding();
    void SetPhaseBubbleTargetTransform(
        std::string_view contentTerm, Stage::Node* target); // Throws unless one phase fits.

private:
    static constexpr int NoPhase = -1;

    void OnCreate() override;
    void OnLateUpdate() override;
    void SetPhase(int index);
    void OnButton(Stage::Button const* button);
    void FollowTarget(OnBoardingPhase const& phase);

    std::vector<OnBoardingPhase> _onBoardingPhases;
    Handle<Stage::CanvasGroup> _bubble;
    Handle<Stage::Node> _bubbleArrow;
    Handle<FadeOverlayCutOut> _fadeOverlay;
    Handle<Stage::Label> _contentText;
    Handle<Stage::Label> _buttonText;
    float _bubblePivotAnimationTime = 0.25f;
    float _fadeDimmerOnTouchToAlpha = 0.25f;

    int _phaseIndex = NoPhase;
    bool _customActionState = false;
    bool _allowFadingDimmerOnTouch = false;
    bool _isDimmerLightened = false;
    Stage::Vec2 _glideStart; // The bubble's y and the arrow's x when the phase began.
    float _glided = 1;
    std::function<void()> _onOnboardingComplete;
    Subscription _navigation;
    Stage::TweenSlot _glide;
    Stage::TweenSlot _appearance;
};

}
