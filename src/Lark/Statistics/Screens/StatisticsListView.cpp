/*
 * Shows statistics cards for one golfer: for a profile, a course or a round, as the router's
 * parameters say. OnOpen turns the parameters into _data and _dataId, sets up the title, filter
 * and scorecard, and starts FetchStats. That fetches the list, gives the cards the same data and
 * decides between content, empty and failed. A new filter, a reload or a played round runs
 * FetchStats again without OnOpen, so what it needs has to be in _data and _dataId.
 */
#include "Core/Format.h"
#include "Core/StringExtensions.h"
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/GameSession/Model/ScorecardExtensions.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Play/Screens/MyGame/MyGameWidget.h"
#include "Lark/Results/Screens/Summary/RoundSummaryWidgets.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Model/StatsFilter.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Lark/Statistics/Screens/Cards/StatsWidgetBase.h"
#include "Lark/Statistics/Screens/Filter/StatsFilterWidget.h"
#include "Lark/Statistics/Screens/Widgets/FriendsWidget.h"
#include "Lark/Statistics/Screens/Widgets/UserStatisticsHeaderWidget.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/LatestLoad.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <cstdint>
#include <vector>

namespace Lark::Statistics {

using namespace Stage;
using Shell::Router;

// All cards in a column, for any golfer: overall, on a course, or of a round below its scorecard.
class StatisticsListView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    void OnCreate() override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    Task<> Refuse();
    Task<> FetchStats(bool forceRefresh);
    StatsAPI::Fetch Fetch(bool forceRefresh) const;
    void UpdateFilter(StatsFilter const& filter);
    void SetupScorecard(bool isPrimary);
    void ShowTitle();
    void Reload() { TaskUtils::Forget(FetchStats(/*forceRefresh=*/false)); }
    void OnClick_Back() { Router::PreviousOrDefault(); }

    Handle<Label> _title;
    Handle<ScrollView> _scrollRect;
    Handle<Controls::PageState> _state;
    Handle<Node> _filterBar;
    Handle<StatsFilterWidget> _statsFilterWidget;
    Handle<Results::RoundSummaryScorecardsElement> _scorecards;
    Handle<Node> _shareButton;
    Handle<UserStatisticsHeaderWidget> _header;
    Handle<Node> _months; // Filled for the first profile: a round has no use for it.
    std::vector<Handle<StatsWidgetBase>> _widgets;
    Handle<FriendsWidget> _friends;

    CardData _data; // Without a list. A round and a course have no filter.
    int64_t _dataId = 0; // Of the round or the course.
    LatestLoad _load{this};
};

namespace {

// Serves both as the filter a profile starts with and as the measure for the empty state in
// FetchStats, so a change here affects both.
StatsFilter const LastRounds{.Rounds = 20}; // A golfer who has none among the last 20 has none at all.

}

void StatisticsListView::OnCreate()
{
    ViewBase::OnCreate();
    // A round can change the figures, so this fetch is forced, unlike the one in Reload.
    ReloadAfter({Happening::Round}, [this] { TaskUtils::Forget(FetchStats(/*forceRefresh=*/true)); });
}

void StatisticsListView::OnOpen(Shell::ViewContext const& context, bool isPrevious)
{
    using enum StatsDataType;
    auto const userId = StringExtensions::AsLong(context.GetParamOrDefault("uid"));
    auto const dataId = StringExtensions::AsLong(context.GetParamOrDefault("dataid"));
    auto const typeName = context.GetParamOrDefault("datatype");
    // Any other name, or none, means the profile.
    auto const type = typeName == "round" ? Round : typeName == "course" ? Course : Profile;
    // No golfer has an id below 1. Nothing is fetched then, and _data keeps what the last visit
    // left.
    if (userId < 1) {
        _state->ShowLoading();
        TaskUtils::Forget(Refuse());
        return;
    }
    Analytics::Log(Format::Text("{0}StatisticsListView",
        type == Round        ? "Round"
            : type == Course ? "Course"
                             : "Profile"));

    // Has to be worked out before _data is overwritten, as it compares with the last visit. Going
    // back to the same golfer and subject keeps the filter and the scroll position; opening them
    // anew resets both. So a filter of 5 rounds is still there after going back, while a new visit
    // starts with 20.
    bool const isOther = userId != _data.UserId || dataId != _dataId || type != _data.DataType;
    if (isOther || !isPrevious) {
        _data = {.UserId = userId, .DataType = type};
        _dataId = dataId;
        // A round or a course is left without a filter. That hides the filter bar below, and
        // FetchStats then takes a result without rounds and holes as final.
        if (type == Profile)
            _data.Filter = LastRounds;
        _scrollRect->SetVerticalPosition(1);
    }
    ShowTitle();
    _filterBar->SetActive(_data.Filter.has_value());
    if (_data.Filter)
        _statsFilterWidget->Setup(*_data.Filter, [this](StatsFilter const& filter) { UpdateFilter(filter); });
    if (isOther && type == Profile)
        StatsAPI::InvalidateUserStats(userId);

    auto const formatMode = context.GetParamOrDefault("formatmode");
    // Without a format mode the primary game is meant.
    SetupScorecard(/*isPrimary=*/formatMode.empty() || formatMode == "primary");
    bool const isOwnProfile = type == Profile && userId == Shell::SignedInUserId();
    _friends->GetNode()->SetActive(isOwnProfile);
    if (isOwnProfile)
        TaskUtils::Forget(_friends->Setup(userId));
    // Only a return or a new visit to the same profile or course goes without a forced fetch.
    TaskUtils::Forget(FetchStats(/*forceRefresh=*/isOther || type == Round)); // A round may still be under way.
}

// Whose statistics, or of which course. Whoever comes here has seen the golfer or the course before.
void StatisticsListView::ShowTitle()
{
    // Stays empty for the signed-in golfer, and when the course or the golfer isn't found; the
    // general title is shown then. A name is text from outside and goes through Texts::Outside,
    // which the general title doesn't need.
    std::string name;
    if (_data.DataType == StatsDataType::Course) {
        auto const course = Services::Need<Courses::CourseAPI>().GetById(_dataId);
        name = course ? course->CourseName : "";
    } else if (_data.UserId != Shell::SignedInUserId()) {
        auto const user = Services::Need<Api::UserAPI>().GetByIDNoFetch(_data.UserId);
        name = user ? user->FullName() : "";
    }
    _title->SetText(name.empty() ? Texts::ScriptLocalization::Get("Stats_Title") : Texts::Outside(name));
}

// The router can't go back while it is still opening the view.
Task<> StatisticsListView::Refuse()
{
    co_await _load.Only(TaskUtils::SafeDelay(1));
    Router::PreviousOrDefault();
    // Comes after the router's call, so the message isn't tied to the page being left.
    Shell::PopupManager::Error(Error::InvalidParameters());
}

void StatisticsListView::UpdateFilter(StatsFilter const& filter)
{
    // Kept in _data, so that later reloads and played rounds use the same filter.
    _data.Filter = filter;
    Reload();
}

// Rounds and courses are fetched by _dataId and take no filter. For a profile without a filter a
// default one stands in.
StatsAPI::Fetch StatisticsListView::Fetch(bool forceRefresh) const
{
    if (_data.DataType == StatsDataType::Round)
        return StatsAPI::FetchRoundStatsById(_data.UserId, _dataId, forceRefresh);
    if (_data.DataType == StatsDataType::Course)
        return StatsAPI::FetchCourseStatsById(_data.UserId, _dataId, forceRefresh);
    return StatsAPI::FetchUserStatsById(_data.UserId, _data.Filter.value_or(StatsFilter()), forceRefresh);
}

Task<> StatisticsListView::FetchStats(bool forceRefresh)
{
    _state->ShowLoading();
    auto const stats = co_await _load.Only(Fetch(forceRefresh));
    // Copied after the wait, so it has the golfer and filter of this moment. Only the copy gets
    // the list.
    auto data = _data;
    data.Stats = stats.HasError() ? nullptr : stats.Value();
    // Done after a failure too, with a null list, so that the cards don't keep the figures of an
    // earlier fetch. Each card therefore has to cope with data that has no list.
    for (auto const& widget : _widgets)
        widget->Setup(data);
    bool const isProfile = data.Stats && data.DataType == StatsDataType::Profile;
    _header->GetNode()->SetActive(isProfile);
    _months->SetActive(isProfile);
    if (stats.HasError())
        co_return _state->ShowFailed(stats.Error());
    auto const all = data.Stats ? data.Stats->GetByTypeGroupAndPath(StatsListType::All) : nullptr;
    // Both counts have to be missing or 0: a golfer with 0 rounds but 7 holes played still has
    // something to show.
    bool const isEmpty = !all || (all->RoundsPlayed.value_or(0) <= 0 && all->HolesPlayed.value_or(0) <= 0);
    // Filters are compared by their filter strings. If the last 20 rounds give nothing, the empty
    // state is shown. If a different filter gives nothing, the content is shown instead, where the
    // golfer can choose another one.
    if (isEmpty
        && (!_data.Filter
            || _data.Filter->ToFilterString() == LastRounds.ToFilterString())) { // Any other filter may be at fault.
        // The button is there only for the signed-in golfer, not on someone else's page.
        _state->GetNode()->FindDeep("EmptyButton")->SetActive(_data.UserId == Shell::SignedInUserId());
        co_return _state->ShowEmpty();
    }
    if (isProfile) {
        TaskUtils::Forget(_header->Setup(data.UserId));
        // The widget is added once and stays; for later profiles it is only set up again with
        // their golfer.
        if (_months->ChildCount() == 0)
            PoolingExtensions::AddChildren(_months.Get(), "UI/Play/MyGame/Widget")->SetActive(true);
        TaskUtils::Forget(
            _months->GetComponentInChildren<Play::MyGameWidget>(/*includesInactive=*/true)->Setup(data.UserId));
    }
    _state->ShowContent();
}

// Only of the open game, and not in a team format.
void StatisticsListView::SetupScorecard(bool isPrimary)
{
    // Hidden first, because the return below would otherwise leave the scorecard of an earlier
    // round in sight.
    _scorecards->GetNode()->SetActive(false);
    auto const game = GameSession::GameManager::Current();
    auto const round = _data.DataType == StatsDataType::Round ? game->GetRoundById(_dataId) : nullptr;
    // What counts is the format of the game asked for: a round whose primary game is a team game
    // can still show the card of its secondary one.
    if (!round || Game::GameFormatSettings::IsTeamGame({isPrimary ? round->PrimaryGame() : round->SecondaryGame()}))
        return;
    if (auto const leaderboard = Game::GameEngineBridge::GetLeaderboard(isPrimary))
        _scorecards->Setup(
            GameSession::LeaderboardWrapperExtensions::GetScorecards(*leaderboard, *game, round->Id(), _data.UserId),
            *game, *round, _data.UserId);
    // This is the group of the golfer shown. The signed-in golfer only has to play in it, so a
    // partner's card can be shared as well as one's own.
    auto const group = game->GetGroupByUserId(round->Id(), _data.UserId);
    _shareButton->SetActive(group && group->HasPlayer(Shell::SignedInUserId())); // The cards of others can't be shared.
}

MemberTable const& StatisticsListView::Members()
{
    static auto const table = MemberTable::Of<StatisticsListView, ViewBase>({
        Field<&StatisticsListView::_title>(),
        Field<&StatisticsListView::_scrollRect>(),
        Field<&StatisticsListView::_state>(),
        Field<&StatisticsListView::_filterBar>(),
        Field<&StatisticsListView::_statsFilterWidget>(),
        Field<&StatisticsListView::_scorecards>(),
        Field<&StatisticsListView::_shareButton>(),
        Field<&StatisticsListView::_header>(),
        Field<&StatisticsListView::_months>(),
        Field<&StatisticsListView::_widgets>(),
        Field<&StatisticsListView::_friends>(),
        Handler<&StatisticsListView::Reload>(),
        Handler<&StatisticsListView::OnClick_Back>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatisticsListView>("StatisticsListView");

}
