#pragma once

#include "Core/Task.h"
#include "Lark/Statistics/Model/UserMilestone.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

#include <functional>

namespace Lark::Stage {
class Label;
}

namespace Lark::Statistics {

class GoalSlider;

// Chooses a goal, shows what it takes, and celebrates one that is reached. It edits a copy: only saving changes a goal.
class StatisticsSetGoalOverlay final : public Stage::Component {
public:
    static MemberTable const& Members();

    enum class ViewState { SetGoal = 0, ViewGoal = 1, GoalCompleted = 2 };

    static UserMilestone CreateGoalData(); // For the signed-in user.
    // A goal without an id is a new one.
    static void Open(UserMilestone goal, ViewState state, std::function<void()> onCloseView);

private:
    bool IsNewGoal() const { return _goal.Id == 0; }
    void SetViewState(ViewState state);
    void ShowTargets();
    void ShowCompleted();

    void OnClick_SetGoal();
    void OnClick_SetNewGoal();
    void OnClick_OpenSetGoal() { SetViewState(ViewState::SetGoal); }
    Task<> OnClick_SetGoalAndCloseView();
    void OnClick_Close();
    void OnClick_NotNow();

    Handle<Stage::Node> _setGoalView;
    Handle<GoalSlider> _slider;

    Handle<Stage::Node> _viewTargetsView;
    Handle<Stage::Label> _targetsTitle;
    Handle<Stage::Label> _scoring;
    Handle<Stage::Label> _fairways;
    Handle<Stage::Label> _girs;
    Handle<Stage::Label> _upDowns;
    Handle<Stage::Label> _putts;
    Handle<Stage::Label> _penalties;

    Handle<Stage::Node> _goalCompletedView;
    Handle<Stage::Label> _completedHCP;
    Handle<Stage::Label> _completedGoalHCP;
    Handle<Stage::Label> _completedTime;

    UserMilestone _goal;
    std::function<void()> _onCloseView;
    Stage::LatestLoad _save{this};
};

}
