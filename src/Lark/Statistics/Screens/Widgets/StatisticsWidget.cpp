/*
 * Fills a swipeable card with a golfer's figures and sizes it to its state: loading, failed, empty
 * or content. ShowProfile fetches the figures itself, while Setup is handed those of a course.
 * Both hide and reset the card when there is nothing to show, and otherwise store the golfer
 * through SetProfile before Show or Load runs. The ids stored there decide what is fetched, which
 * data type the cards get and where the clicks lead.
 */
#include "Lark/Statistics/Screens/Widgets/StatisticsWidget.h"

#include "Core/EnumNames.h"
#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Screens/Cards/BestScore.h"
#include "Lark/Statistics/Screens/Cards/StatsWidgetBase.h"
#include "Lark/Statistics/Screens/ScoreStatisticsChart.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <string>

namespace Lark::Statistics {

using namespace Stage;
using Shell::PopupManager;
using Shell::Router;
using Texts::ScriptLocalization::Get;

void StatisticsWidget::ShowProfile(Controls::ShownProfile const& shown)
{
    auto const& profile = shown.User;
    // The null check comes first, since the next test reads the profile.
    bool const shows = profile && !profile->IsBusinessUser() && shown.IsPublic;
    GetNode()->SetActive(shows);
    if (!shows)
        return Reset();
    SetProfile(*profile, /*courseId=*/0);
    // A temporary user gets the empty state at once, without a request.
    if (_tempUser)
        ShowEmpty();
    else
        TaskUtils::Forget(Load());
}

void StatisticsWidget::Setup(StatsListPtr const& stats, Api::UserObjectPtr const& profile, int64_t courseId)
{
    // A missing number of rounds compares as less than 0, so it hides the card just as 0 does.
    bool const shows = profile && RecordOf(stats).RoundsPlayed > 0;
    GetNode()->SetActive(shows);
    if (!shows)
        return Reset();
    SetProfile(*profile, courseId);
    Show(stats);
}

void StatisticsWidget::SetProfile(Api::UserObject const& profile, int64_t courseId)
{
    // The same golfer and course keep the open page and the figures on display while new ones
    // arrive. Any other pair starts again at page 0.
    if (_userId != profile.UserId || _courseId != courseId) {
        // Must come before the ids are stored, because Reset sets _userId to 0.
        Reset();
        _pagingComponent->SetPage(0);
    }
    _userId = profile.UserId;
    _courseId = courseId;
    _tempUser = profile.IsTemporary;
    _settingsButton->SetActive(_userId == Shell::SignedInUserId());
}

// Forgetting the user makes the next SetProfile count as a change, even for the same golfer, so a
// card that was hidden reopens on its first page.
void StatisticsWidget::Reset()
{
    _load.Cancel();
    _userId = 0;
    _state->ShowLoading();
    SetHeight(_fullHeight);
}

Task<> StatisticsWidget::Load()
{
    // Asks for _userId, so SetProfile has to run first.
    auto const stats = co_await _load.Only(StatsAPI::FetchUserStatsById(_userId));
    if (!stats.HasError())
        co_return Show(stats.Value());
    _state->ShowFailed(stats.Error());
    SetHeight(_failedHeight);
}

// Fills every label and card before it looks at the number of rounds, so no figures of an earlier
// golfer stay behind the empty state.
void StatisticsWidget::Show(StatsListPtr const& stats)
{
    auto const& all = RecordOf(stats);
    _playedRounds->SetText(StatText(all.RoundsPlayed));
    _averageShots->SetText(StatText(all.StrokesPerRound, "N1"));
    _allTimeBest->Setup(all);
    _seasonBest->Setup(ThisSeason(stats));
    _chipsPerRound->SetText(StatText(all.ChipsPerRound, "N1"));
    _sandsPerRound->SetText(StatText(all.SandsPerRound, "N1"));
    _penaltiesPerRound->SetText(StatText(all.PenaltiesPerRound, "N1"));
    _scoreChart->Setup(all);
    for (auto const& card : _cards)
        card->Setup(CardData{.UserId = _userId, .Stats = stats, .DataType = Type()});
    // Setup has already turned away a golfer without rounds, so this matters for the answer of
    // Load.
    if (all.RoundsPlayed.value_or(0) <= 0)
        return ShowEmpty();
    _state->ShowContent();
    SetHeight(_fullHeight);
}

void StatisticsWidget::ShowEmpty()
{
    _state->ShowEmpty();
    SetHeight(_emptyHeight);
}

void StatisticsWidget::SetHeight(float height)
{
    GetNode()->GetComponent<LayoutElement>()->SetGiven(/*axis=*/1, height);
}

void StatisticsWidget::OnClick_Settings() { Router::Next("/settings/roundid/statistic"); }

void StatisticsWidget::OnClick_Statistics()
{
    // A temporary user gets a popup instead of the page. For user 42 on course 7 the path begins
    // with "/statistics/42/" and ends with "/7/primary"; on a profile the course is 0.
    if (_tempUser)
        TaskUtils::Forget(PopupManager::Ok(Get("Popup_TempPlayer_Title"), Get("Popup_TempPlayer_Content")));
    else
        Router::Next(Format::Text("/statistics/{0}/{1}/{2}/primary", _userId, EnumText(Type()), _courseId));
}

Task<> StatisticsWidget::OnClick_ViewGameSeasonBest() { return OpenBest(_seasonBest->RoundId()); }

Task<> StatisticsWidget::OnClick_ViewGameAllTimeBest() { return OpenBest(_allTimeBest->RoundId()); }

Task<> StatisticsWidget::OpenBest(int64_t roundId)
{
    // A best score without a round gives no positive id, and then the click does nothing.
    if (roundId > 0)
        co_await GameSession::GamePopups::WatchRound(roundId, _userId);
}

MemberTable const& StatisticsWidget::Members()
{
    static auto const table = MemberTable::Of<StatisticsWidget>({
        Field<&StatisticsWidget::_state>(),
        Field<&StatisticsWidget::_pagingComponent>(),
        Field<&StatisticsWidget::_settingsButton>(),
        Field<&StatisticsWidget::_playedRounds>(),
        Field<&StatisticsWidget::_averageShots>(),
        Field<&StatisticsWidget::_allTimeBest>(),
        Field<&StatisticsWidget::_seasonBest>(),
        Field<&StatisticsWidget::_chipsPerRound>(),
        Field<&StatisticsWidget::_sandsPerRound>(),
        Field<&StatisticsWidget::_penaltiesPerRound>(),
        Field<&StatisticsWidget::_scoreChart>(),
        Field<&StatisticsWidget::_cards>(),
        Field<&StatisticsWidget::_fullHeight>(),
        Field<&StatisticsWidget::_failedHeight>(),
        Field<&StatisticsWidget::_emptyHeight>(),
        Handler<&StatisticsWidget::Load>(),
        Handler<&StatisticsWidget::OnClick_Settings>(),
        Handler<&StatisticsWidget::OnClick_Statistics>(),
        Handler<&StatisticsWidget::OnClick_ViewGameSeasonBest>(),
        Handler<&StatisticsWidget::OnClick_ViewGameAllTimeBest>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatisticsWidget>("StatisticsWidget");

}
