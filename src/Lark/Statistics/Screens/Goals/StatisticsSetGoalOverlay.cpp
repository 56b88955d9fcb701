#include "Lark/Statistics/Screens/Goals/StatisticsSetGoalOverlay.h"

#include "Core/Format.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Base/Services.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Model/ComparisonGroupManager.h"
#include "Lark/Statistics/Model/HandicapGoal.h"
#include "Lark/Statistics/Screens/Goals/GoalSlider.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Statistics/Services/MilestoneAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <utility>

namespace Lark::Statistics {

using namespace Stage;
using Shell::PopupManager;
using Shell::Router;
using Texts::ScriptLocalization::Get;

UserMilestone StatisticsSetGoalOverlay::CreateGoalData()
{
    auto const user = Shell::SignedInUser();
    return HandicapGoal::Suggest(Shell::SignedInUserId(), user ? user->Hcp : 0, ServerTime::Time());
}

void StatisticsSetGoalOverlay::Open(UserMilestone goal, ViewState state, std::function<void()> onCloseView)
{
    auto const overlay =
        Shell::AppCanvas::Instance()->OpenResourceToView<StatisticsSetGoalOverlay>("UI/Statistics/Goals/SetGoal");
    overlay->_goal = goal.CustomTargetValue ? std::move(goal) : CreateGoalData();
    overlay->_onCloseView = std::move(onCloseView);
    overlay->SetViewState(state);
}

void StatisticsSetGoalOverlay::SetViewState(ViewState state)
{
    _setGoalView->SetActive(state == ViewState::SetGoal);
    _viewTargetsView->SetActive(state == ViewState::ViewGoal);
    _goalCompletedView->SetActive(state == ViewState::GoalCompleted);
    if (state == ViewState::SetGoal)
        _slider->Setup(*_goal.CustomTargetValue, /*rangeAround=*/*_goal.CustomTargetValue);
    else if (state == ViewState::ViewGoal)
        ShowTargets();
    else
        ShowCompleted();
}

void StatisticsSetGoalOverlay::ShowTargets()
{
    auto const norms = ComparisonGroupManager::GetExactByHcp(-*_goal.CustomTargetValue);
    _targetsTitle->SetText(Get("Stats_Goals_Targets", "What HCP {0} takes", HcpText(_goal.CustomTargetValue)));
    _scoring->SetText(Format::Number(norms.StrokesPerRound.Average, "N1"));
    _fairways->SetText(Format::Number(norms.FairwayHitRate.Average, "P0"));
    _girs->SetText(Format::Number(norms.GIRRate.Average, "P0"));
    _upDowns->SetText(Format::Number(norms.UpDowns.Average, "P0"));
    _putts->SetText(Format::Number(norms.PuttsPerRound.Average, "N1"));
    _penalties->SetText(Format::Number(norms.Penalties.Average, "N1"));
}

void StatisticsSetGoalOverlay::ShowCompleted()
{
    auto const user = Shell::SignedInUser();
    _completedHCP->SetText("HCP " + (user ? HcpText(user->Hcp) : "-"));
    _completedGoalHCP->SetText(Get("Goal") + " " + HcpText(_goal.CustomTargetValue));
    int const days = (ServerTime::Time() - _goal.StartedAt).Days();
    _completedTime->SetText(days > 1
            ? Get("Stats_GoalCompleted_DaysToComplete", "It took you {0} days to reach the goal.", days)
            : Get("HCP_Updated_Motivational_Goal_AchievedAtOnce"));
}

void StatisticsSetGoalOverlay::OnClick_SetGoal()
{
    _goal.CustomTargetValue = _slider->Target();
    _goal.StartedAt = ServerTime::Time();
    if (!_goal.IsTargetAchieved())
        _goal.CompletedAt.reset();
    SetViewState(ViewState::ViewGoal);
}

void StatisticsSetGoalOverlay::OnClick_SetNewGoal()
{
    _goal = CreateGoalData();
    SetViewState(ViewState::SetGoal);
}

Task<> StatisticsSetGoalOverlay::OnClick_SetGoalAndCloseView()
{
    auto& api = Services::Need<MilestoneAPI>();
    auto const save = IsNewGoal() ? api.CreateUserMilestone(_goal.UserId, MilestoneTypes::HcpGoal,
                                        _goal.StartProgress.value_or(0), *_goal.CustomTargetValue)
                                  : api.UpdateUserMilestone(_goal);
    auto const saved = co_await _save.Only(save);
    if (!saved.HasError())
        co_return OnClick_Close();
    saved.Error()->DebugLog(Format::Text(
        "StatisticsSetGoalOverlay::OnClick_SetGoalAndCloseView: New: {0}, {1}", IsNewGoal(), _goal.ToString()));
    Analytics::LogError(saved.Error());
    PopupManager::Error(saved.Error());
}

void StatisticsSetGoalOverlay::OnClick_Close()
{
    auto const onCloseView = std::exchange(_onCloseView, {});
    PoolingSystem::Release(this);
    if (onCloseView)
        onCloseView();
}

void StatisticsSetGoalOverlay::OnClick_NotNow()
{
    PoolingSystem::Release(this);
    if (IsNewGoal())
        Router::Next(Format::Text("/stats/{0}/categories/-", Shell::SignedInUserId()));
}

MemberTable const& StatisticsSetGoalOverlay::Members()
{
    static auto const table = MemberTable::Of<StatisticsSetGoalOverlay>({
        Field<&StatisticsSetGoalOverlay::_setGoalView>(),
        Field<&StatisticsSetGoalOverlay::_slider>(),
        Field<&StatisticsSetGoalOverlay::_viewTargetsView>(),
        Field<&StatisticsSetGoalOverlay::_targetsTitle>(),
        Field<&StatisticsSetGoalOverlay::_scoring>(),
        Field<&StatisticsSetGoalOverlay::_fairways>(),
        Field<&StatisticsSetGoalOverlay::_girs>(),
        Field<&StatisticsSetGoalOverlay::_upDowns>(),
        Field<&StatisticsSetGoalOverlay::_putts>(),
        Field<&StatisticsSetGoalOverlay::_penalties>(),
        Field<&StatisticsSetGoalOverlay::_goalCompletedView>(),
        Field<&StatisticsSetGoalOverlay::_completedHCP>(),
        Field<&StatisticsSetGoalOverlay::_completedGoalHCP>(),
        Field<&StatisticsSetGoalOverlay::_completedTime>(),
        Handler<&StatisticsSetGoalOverlay::OnClick_SetGoal>(),
        Handler<&StatisticsSetGoalOverlay::OnClick_SetNewGoal>(),
        Handler<&StatisticsSetGoalOverlay::OnClick_OpenSetGoal>(),
        Handler<&StatisticsSetGoalOverlay::OnClick_SetGoalAndCloseView>(),
        Handler<&StatisticsSetGoalOverlay::OnClick_Close>(),
        Handler<&StatisticsSetGoalOverlay::OnClick_NotNow>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatisticsSetGoalOverlay>("StatisticsSetGoalOverlay");

}
