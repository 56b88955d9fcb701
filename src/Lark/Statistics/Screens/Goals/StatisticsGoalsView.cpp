#include "Core/Task.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Device/Haptics.h"
#include "Lark/Ads/Screens/AdElement.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Model/ComparisonGroupManager.h"
#include "Lark/Statistics/Model/HandicapGoal.h"
#include "Lark/Statistics/Model/StatsFilter.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Lark/Statistics/Model/UserMilestone.h"
#include "Lark/Statistics/Screens/ChoiceMenu.h"
#include "Lark/Statistics/Screens/Compare/HandicapGroupComparisonWidget.h"
#include "Lark/Statistics/Screens/Goals/GoalSlider.h"
#include "Lark/Statistics/Screens/Goals/GoalStrengths.h"
#include "Lark/Statistics/Screens/Goals/StatisticsGoalsSettingsOverlay.h"
#include "Lark/Statistics/Screens/Goals/StatisticsSetGoalOverlay.h"
#include "Lark/Statistics/Screens/Goals/StatsGoalsHCPWidget.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Statistics/Screens/StatisticsSubView.h"
#include "Lark/Statistics/Screens/StatsHint.h"
#include "Lark/Statistics/Services/MilestoneAPI.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <cstdint>
#include <string>
#include <utility>

namespace Lark::Statistics {

using namespace Stage;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

// The handicap goal, and the user's statistics against the norms of that handicap. Without a goal it offers one.
class StatisticsGoalsView final : public StatisticsSubView {
public:
    static MemberTable const& Members();

private:
    using ViewState = StatisticsSetGoalOverlay::ViewState;

    void OnOpen() override;
    void OnUserChanged() override;
    Task<> Load(Api::UserObjectPtr user) override;
    void ShowFailure(ErrorPtr const& error);
    void Advance(float hcp);
    void PopulateStatGoals();
    Task<> LoadSeasons();
    void SetFilter(StatsFilter const& filter, std::string const& text);
    void OpenGoal(UserMilestone const& goal, ViewState state);
    Task<> AdjustStartingHCP(float hcp);

    void OnClick_Tab();
    void OnClick_OpenRangeMenu();
    void OnClick_OpenSettingsView();
    void OnClick_SetGoal();
    void OnClick_SetNewGoal() { OpenGoal(StatisticsSetGoalOverlay::CreateGoalData(), ViewState::SetGoal); }
    void OnClick_ShowInfo();

    Handle<Node> _emptyView;
    Handle<GoalSlider> _slider;
    Handle<Node> _goalView;
    Handle<Node> _settingsButton;
    Handle<Toggle> _goalsTab;
    Handle<StatsGoalsHCPWidget> _hcpGoal;
    Handle<Label> _filterText;
    Handle<GoalStrengths> _strengths;
    Handle<HandicapGroupComparisonWidget> _handicapComparisonWidget;
    Handle<Ads::AdElement> _adElement;

    UserMilestonePtr _milestone; // Null without one that has a target.
    StatsListPtr _stats;
    StatsFilter _filter;
    std::vector<std::string> _seasons; // Known once the groups have been shown.
    bool _impressionTracked = false;
    int64_t _celebratedGoalId = 0; // A goal whose completion couldn't be saved completes again with each load.
};

void StatisticsGoalsView::OnOpen()
{
    _goalsTab->SetIsOnWithoutNotify(true);
    SetFilter({.Rounds = 5}, RoundCountToReadableString(5));
    _impressionTracked = false;
    _adElement->TryShow();
    Analytics::Log("StatisticsGoalsView");
}

void StatisticsGoalsView::OnUserChanged()
{
    _milestone = {};
    _seasons.clear();
    _settingsButton->SetActive(false);
}

Task<> StatisticsGoalsView::Load(Api::UserObjectPtr user)
{
    _state->ShowLoading();
    auto const goal =
        co_await _load.Only(Services::Need<MilestoneAPI>().GetUserMilestone(user->UserId, MilestoneTypes::HcpGoal));
    if (goal.HasError())
        co_return ShowFailure(goal.Error());
    _milestone = goal.Value() && goal.Value()->CustomTargetValue ? goal.Value() : nullptr;
    _emptyView->SetActive(!_milestone);
    _goalView->SetActive(_milestone != nullptr);
    _settingsButton->SetActive(_milestone != nullptr);
    if (!_milestone) {
        auto const suggestion = StatisticsSetGoalOverlay::CreateGoalData();
        _slider->Setup(*suggestion.CustomTargetValue, /*rangeAround=*/*suggestion.StartProgress);
        co_return _state->ShowContent();
    }

    _onboarding->TryShowOnboarding();
    if (!std::exchange(_impressionTracked, true))
        _adElement->TrackImpression();
    Advance(user->Hcp);
    _hcpGoal->Setup(*_milestone, user->Hcp);

    auto const stats = co_await _load.Only(StatsAPI::FetchUserStatsById(user->UserId, _filter));
    if (stats.HasError())
        co_return ShowFailure(stats.Error());
    _stats = stats.Value();
    PopulateStatGoals();
    _state->ShowContent();
}

void StatisticsGoalsView::ShowFailure(ErrorPtr const& error)
{
    error->DebugLog("StatisticsGoalsView::UpdateData: ");
    Analytics::LogError(error);
    _state->ShowFailed(error);
}

void StatisticsGoalsView::Advance(float hcp)
{
    bool const wasCompleted = _milestone->IsCompleted();
    if (!HandicapGoal::Advance(*_milestone, hcp, ServerTime::Time()))
        return;
    TaskUtils::Forget(Services::Need<MilestoneAPI>().UpdateUserMilestone(*_milestone));
    if (!wasCompleted && _milestone->IsCompleted()
        && std::exchange(_celebratedGoalId, _milestone->Id) != _milestone->Id)
        OpenGoal(*_milestone, ViewState::GoalCompleted);
}

void StatisticsGoalsView::PopulateStatGoals()
{
    auto const norms = ComparisonGroupManager::GetExactByHcp(-*_milestone->CustomTargetValue);
    _strengths->GetNode()->SetActive(_goalsTab->IsOn());
    _handicapComparisonWidget->GetNode()->SetActive(!_goalsTab->IsOn());
    if (_goalsTab->IsOn())
        return _strengths->Setup(RecordOf(_stats), norms.For(RecordOf(_stats)));
    _handicapComparisonWidget->Setup(_stats, norms);
    TaskUtils::Forget(LoadSeasons());
}

Task<> StatisticsGoalsView::LoadSeasons()
{
    auto const all = co_await _load.Also(StatsAPI::FetchUserStatsById(Shell::SignedInUserId()));
    if (!all.HasError())
        _seasons = all.Value()->GetSeasons();
}

void StatisticsGoalsView::OnClick_Tab()
{
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    PopulateStatGoals();
}

void StatisticsGoalsView::SetFilter(StatsFilter const& filter, std::string const& text)
{
    _filter = filter;
    _filterText->SetText(text);
}

void StatisticsGoalsView::OnClick_OpenRangeMenu()
{
    ChoiceMenu menu(this);
    auto const add = [&](StatsFilter const& filter, std::string const& text) {
        menu.Add(text, filter.ToFilterString() == _filter.ToFilterString(), [this, filter, text] {
            SetFilter(filter, text);
            UpdateData();
        });
    };
    for (int const rounds : {5, 10, 20, 30})
        add({.Rounds = rounds}, RoundCountToReadableString(rounds));
    StatsFilter thisYear;
    thisYear.SetSeason(ServerTime::ThisYear());
    add(thisYear, Get("ThisYear"));
    add({.StartDate = _milestone->StartedAt}, Get("Stats_Goals_FromGoal"));
    for (auto const& text : _seasons) {
        StatsFilter season;
        season.SetSeason(StringExtensions::AsInt(text));
        if (!_goalsTab->IsOn() && season.StartDate < thisYear.StartDate)
            add(season, text);
    }
    menu.Open();
}

void StatisticsGoalsView::OnClick_SetGoal()
{
    auto goal = StatisticsSetGoalOverlay::CreateGoalData();
    goal.CustomTargetValue = _slider->Target();
    OpenGoal(goal, ViewState::ViewGoal);
}

void StatisticsGoalsView::OpenGoal(UserMilestone const& goal, ViewState state)
{
    StatisticsSetGoalOverlay::Open(goal, state, [this] { UpdateData(); });
}

void StatisticsGoalsView::OnClick_OpenSettingsView()
{
    StatisticsGoalsSettingsOverlay::Open(
        *_milestone, [this, goal = *_milestone] { OpenGoal(goal, ViewState::SetGoal); },
        [this](float hcp) { TaskUtils::Forget(AdjustStartingHCP(hcp)); });
}

Task<> StatisticsGoalsView::AdjustStartingHCP(float hcp)
{
    if (!_milestone)
        co_return;
    // The golfer may have chosen another goal on another device.
    auto& api = Services::Need<MilestoneAPI>();
    auto const present =
        co_await api.GetUserMilestone(Shell::SignedInUserId(), _milestone->Milestone.Type, /*forceRefresh=*/true);
    auto goal = present.Value() ? *present.Value() : *_milestone;
    goal.StartProgress = hcp;
    auto const saved = co_await api.UpdateUserMilestone(goal);
    if (saved.HasError()) {
        saved.Error()->DebugLog("StatisticsGoalsView::On_AdjustStartingHCP: ");
        Analytics::LogError(saved.Error());
        PopupManager::Error(saved.Error());
    } else if (GetNode()->IsSelfActive()) {
        UpdateData();
    }
}

void StatisticsGoalsView::OnClick_ShowInfo()
{
    TaskUtils::Forget(PopupManager::Ok(Get("Stats_Goals_InfoTitle"), Get("Stats_Goals_InfoText")));
}

MemberTable const& StatisticsGoalsView::Members()
{
    static auto const table = MemberTable::Of<StatisticsGoalsView, StatisticsSubView>({
        Field<&StatisticsGoalsView::_emptyView>(),
        Field<&StatisticsGoalsView::_slider>(),
        Field<&StatisticsGoalsView::_goalView>(),
        Field<&StatisticsGoalsView::_settingsButton>(),
        Field<&StatisticsGoalsView::_goalsTab>(),
        Field<&StatisticsGoalsView::_hcpGoal>(),
        Field<&StatisticsGoalsView::_filterText>(),
        Field<&StatisticsGoalsView::_strengths>(),
        Field<&StatisticsGoalsView::_handicapComparisonWidget>(),
        Field<&StatisticsGoalsView::_adElement>(),
        Handler<&StatisticsGoalsView::OnClick_Tab>(),
        Handler<&StatisticsGoalsView::OnClick_OpenRangeMenu>(),
        Handler<&StatisticsGoalsView::OnClick_OpenSettingsView>(),
        Handler<&StatisticsGoalsView::OnClick_SetGoal>(),
        Handler<&StatisticsGoalsView::OnClick_SetNewGoal>(),
        Handler<&StatisticsGoalsView::OnClick_ShowInfo>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatisticsGoalsView>("StatisticsGoalsView");

}
