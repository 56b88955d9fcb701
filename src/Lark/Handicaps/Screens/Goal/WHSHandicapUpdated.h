#pragma once

#include "Core/Event.h"
#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Statistics/Model/HandicapUpdate.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/Tween.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {
class BottomSheet;
class ScrollingNumber;
}

namespace Lark::Stage {
class CanvasGroup;
class Label;
class Slider;
}

namespace Lark::Handicaps {

class Confetti;
class ShareHCPUpdateElement;

// Announces a new index from the federation, and the way that is left to the golfer's goal.
class WHSHandicapUpdated final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    // Queues the announcement. It is dropped while a game is being set up or a card is being sent.
    static void HandleHcpSyncCompletion(float oldHcp, float newHcp);
    static void Open(float oldHcp, float newHcp);

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override {}

private:
    void OnEnable() override;
    void OnDisable() override { _navigation.End(); }
    Task<> Setup(float oldHcp, float newHcp);
    void Reset();
    void AnimateIndex(Stage::Sequence& sequence);
    void AnimateGoal(Stage::Sequence& sequence);
    void AnimateButtons(Stage::Sequence& sequence);

    void OnClick_Share();
    void OnClick_Ok();
    void OnClose();

    Handle<Stage::CanvasGroup> _titles;
    Handle<Stage::Node> _titleRoll; // The usual title, with the one for a reached goal above it.
    Handle<Stage::CanvasGroup> _hcpValue;
    Handle<Controls::ScrollingNumber> _hcpScrollNumber;
    Handle<Stage::Label> _arrow;
    Handle<Stage::Label> _hcpChangeText;
    Handle<Stage::CanvasGroup> _goal;
    Handle<Stage::Label> _goalText;
    Handle<Stage::Label> _goalPercentage;
    Handle<Stage::Slider> _milestoneProgressBar;
    Handle<Confetti> _confettiLeft;
    Handle<Confetti> _confettiRight;
    Handle<Stage::Label> _subtitleText;
    Handle<Stage::CanvasGroup> _shareButton;
    Handle<Stage::CanvasGroup> _closeButton;
    Handle<Controls::BottomSheet> _shareSheet;
    Handle<ShareHCPUpdateElement> _shareHCPUpdateElement;

    Statistics::HandicapUpdate _update;
    bool _offersGoal = false;
    Subscription _navigation;
    Stage::TweenSlot _sequence;
    Stage::LatestLoad _load{this};
};

}
