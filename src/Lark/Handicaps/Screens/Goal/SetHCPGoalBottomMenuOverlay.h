#pragma once

#include <functional>

#include "Core/Task.h"
#include "Lark/Handicaps/Screens/HandicapSheet.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {
class CanvasGroup;
class Label;
class Slider;
}

namespace Lark::Handicaps {

// Chooses the index to aim for, and saves it as the golfer's goal.
class SetHCPGoalBottomMenuOverlay final : public HandicapSheet {
public:
    static MemberTable const& Members();

    // `goalAchieved`: the former goal has just been reached. The callback is called once, with or without a new goal.
    static void Open(bool goalAchieved, std::function<void()> onCloseCallback);

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnClosing() override { Answer(); }
    void OnClosed() override { Answer(); }
    void Answer();
    void PopulateSetGoalElements();
    float ChosenGoal() const; // To a tenth, with the stored sign.
    void OnSliderTick_GoalChanged();
    Task<> OnClick_Save();
    void PlayDoneTween();

    Handle<Stage::Label> _titleText;
    Handle<Stage::Label> _subtitleText;
    Handle<Stage::Label> _currentHcpText;
    Handle<Stage::Label> _hcpGoal;
    Handle<Stage::Slider> _hcpSlider; // Has the sign that golfers know.
    Handle<Stage::CanvasGroup> _doneLayout;
    Handle<Stage::Node> _checkMarkBg;
    Handle<Stage::Label> _checkMarkIcon;
    std::function<void()> _onCloseCallback;
    Stage::TweenSlot _done;
};

}
