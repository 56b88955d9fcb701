/*
 * Compares a golfer's record with a set of norms on range charts. One Setup picks the group by
 * handicap and lets Load fetch the statistics; the other takes ready statistics and norms and
 * loads nothing. Both call Reset first and go through UpdateUI, which draws from _userStats,
 * _comparisonData and the season fields. Choosing a group redraws with the statistics at hand,
 * while choosing a season runs Load again.
 */
#include "Lark/Statistics/Screens/Compare/HandicapGroupComparisonWidget.h"

#include "Core/Format.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Statistics/Model/ComparisonGroupManager.h"
#include "Lark/Statistics/Model/StatsFilter.h"
#include "Lark/Statistics/Screens/Charts/StatRangeChart.h"
#include "Lark/Statistics/Screens/ChoiceMenu.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Statistics {

using namespace Stage;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

static std::string GroupName(ComparisonData const& group) { return Get("GROUPS_WITH_COUNT", "Group {0}", group.Order); }

void HandicapGroupComparisonWidget::Setup(Api::UserObject const& user)
{
    Reset();
    _userId = user.UserId;
    _comparisonData = ComparisonGroupManager::GetGroupByHcp(-user.Hcp);
    // _userStats is still empty here, so the group and its norms are set before any statistics
    // arrive.
    UpdateUI();
    TaskUtils::Forget(Load());
}

void HandicapGroupComparisonWidget::Setup(StatsListPtr userStats, ComparisonData const& comparisonData)
{
    // Leaves _seasons empty and _selectedSeason at 0, by which UpdateUI hides the season button
    // and the rounds per year.
    Reset();
    _userStats = std::move(userStats);
    _comparisonData = comparisonData;
    UpdateUI();
    _state->ShowContent();
}

void HandicapGroupComparisonWidget::Reset()
{
    // Cancelled first, so that a load for the previous golfer can't fill the fields that are
    // cleared below.
    _load.Cancel();
    _userId = 0;
    _userStats = {};
    _seasons.clear();
    _selectedSeason = 0;
    for (auto const& chart : {_averageScore, _fairways, _greens, _upDowns, _penalties, _putts, _roundsPerYear})
        chart->Reset();
}

Task<> HandicapGroupComparisonWidget::Load()
{
    _state->ShowLoading();
    // The first load knows no season yet, so it fetches the statistics without a filter, takes the
    // list of seasons from them and selects the front one. After a choice from the menu this step
    // is skipped.
    if (_selectedSeason == 0) {
        auto const all = co_await _load.Only(StatsAPI::FetchUserStatsById(_userId));
        if (all.HasError())
            co_return _state->ShowFailed(all.Error());
        _seasons = all.Value()->GetSeasons();
        // Without any season this stays 0, so a later Load asks for the list again.
        _selectedSeason = _seasons.empty() ? 0 : StringExtensions::AsInt(_seasons.front());
    }
    // Set before the second request, so that the label already names the season being loaded.
    _season->SetText(std::to_string(_selectedSeason));

    StatsFilter filter;
    filter.SetSeason(_selectedSeason);
    auto const stats = co_await _load.Only(StatsAPI::FetchUserStatsById(_userId, filter));
    if (stats.HasError())
        co_return _state->ShowFailed(stats.Error());
    _userStats = stats.Value();
    UpdateUI();
    _state->ShowContent();
}

void HandicapGroupComparisonWidget::UpdateUI()
{
    auto const& own = RecordOf(_userStats);
    auto const norms = _comparisonData.For(own);
    bool const isGroup = norms.Order != 0; // Else the exact norms of a goal.
    _selectedGroup->SetText(isGroup ? GroupName(norms) : Get("Stats_Goals_MyGoal"));
    _seasonButton->SetActive(!_seasons.empty());
    _averageScore->Setup(norms.StrokesPerRound, own.StrokesPerRound);
    _fairways->Setup(norms.FairwayHitRate, own.FairwayHitRate);
    _greens->Setup(norms.GIRRate, own.GIRRate);
    _upDowns->Setup(norms.UpDowns, own.UpAndDownRate);
    _penalties->Setup(norms.Penalties, own.PenaltiesPerRound);
    _putts->Setup(norms.PuttsPerRound, own.PuttsPerRound);
    // A yearly norm suits the rounds of a single season, so the chart is hidden with a goal and
    // while no season is selected.
    _roundsPerYear->GetNode()->SetActive(isGroup && _selectedSeason != 0);
    _roundsPerYear->Setup(norms.RoundsPerYear, own.RoundsPlayed);
}

void HandicapGroupComparisonWidget::OnClick_OpenSeasonSelection()
{
    ChoiceMenu menu(this);
    for (auto const& text : _seasons) {
        int const season = StringExtensions::AsInt(text);
        menu.Add(text, season == _selectedSeason, [this, season] {
            _selectedSeason = season;
            // With a season set, Load goes straight to the statistics of that season. If the
            // request fails, the choice stays, and a repeated Load asks for it again.
            TaskUtils::Forget(Load());
        });
    }
    menu.Open();
}

void HandicapGroupComparisonWidget::OnClick_SelectGroup()
{
    // Without groups no menu opens: the user gets an error instead, and the event is logged.
    if (ComparisonGroupManager::Groups().empty()) {
        PopupManager::Error(Get("Stats_HCPGroups_Missing"));
        Analytics::Log("Error_Popups_OnCourse", {{"event_action", "HandicapGroupComparisonWidget"}});
        return;
    }
    ChoiceMenu menu(this);
    for (auto const& group : ComparisonGroupManager::Groups()) {
        menu.Add(Format::Text("<b>{0}</b>    {1}", GroupName(group), group.ToString()),
            group.Order == _comparisonData.Order, [this, group] {
                // No load is needed, as the record stays and only the norms change. The callback
                // holds its own copy of the group, so it doesn't depend on the list at the time of
                // the tap.
                _comparisonData = group;
                UpdateUI();
            });
    }
    menu.Open();
}

MemberTable const& HandicapGroupComparisonWidget::Members()
{
    static auto const table = MemberTable::Of<HandicapGroupComparisonWidget>({
        Field<&HandicapGroupComparisonWidget::_state>(),
        Field<&HandicapGroupComparisonWidget::_selectedGroup>(),
        Field<&HandicapGroupComparisonWidget::_seasonButton>(),
        Field<&HandicapGroupComparisonWidget::_season>(),
        Field<&HandicapGroupComparisonWidget::_averageScore>(),
        Field<&HandicapGroupComparisonWidget::_fairways>(),
        Field<&HandicapGroupComparisonWidget::_greens>(),
        Field<&HandicapGroupComparisonWidget::_upDowns>(),
        Field<&HandicapGroupComparisonWidget::_penalties>(),
        Field<&HandicapGroupComparisonWidget::_putts>(),
        Field<&HandicapGroupComparisonWidget::_roundsPerYear>(),
        Handler<&HandicapGroupComparisonWidget::Load>(),
        Handler<&HandicapGroupComparisonWidget::OnClick_OpenSeasonSelection>(),
        Handler<&HandicapGroupComparisonWidget::OnClick_SelectGroup>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<HandicapGroupComparisonWidget>("HandicapGroupComparisonWidget");

}
