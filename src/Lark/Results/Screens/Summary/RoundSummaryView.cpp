#include "Lark/Api/Connection.h"
#include "Lark/Controls/Lists/FailedPage.h"
#include "Lark/Handicaps/Screens/WHSErrorPopups.h"
#include "Core/Format.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Ads/Screens/NativeAdFeed.h"
#include "Lark/Ads/Services/AdManager.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Api/Pager.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Controls/Tabs/SlidingTabIndicator.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/ScoreUtils.h"
#include "Lark/GameSession/Model/GroupRound.h"
#include "Lark/GameSession/Model/ScorecardExtensions.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/RoundAlone.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Media/Screens/Gallery/RoundSummaryMediaWidget.h"
#include "Lark/Results/Model/BoardContext.h"
#include "Lark/Results/Screens/RoundSummaryScorecardBase.h"
#include "Lark/Results/Screens/ScoringWidgetInfo.h"
#include "Lark/Results/Screens/Summary/RoundSummaryGameButtons.h"
#include "Lark/Results/Screens/Summary/RoundSummaryWidgets.h"
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Screens/Reactions/BottomMenuReactionsOverlay.h"
#include "Lark/Social/Screens/Reactions/ReactionsRow.h"
#include "Lark/Social/Services/ReactionService.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Lark/Statistics/Screens/ScoreStatisticsChart.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/LatestLoad.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

#include <array>

namespace Lark::Results {

using namespace Game;
using namespace GameSession;
using namespace Stage;
using Shell::PopupManager;
using Shell::Router;
using Shell::SignedInUserId;
namespace Formats = Game::GameFormatSettings;

// One round as it went for one player, the subject: result, card, statistics and players. It doesn't follow live changes.
class RoundSummaryView final : public GameSession::GameView, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { OnClick_Previous(); }

private:
    // What the route asks for, and who asks.
    struct Request {
        int64_t RoundId = 0;
        int64_t SubjectId = 0;
        int64_t ViewerId = 0;
        bool operator==(Request const&) const = default;
    };
    static Request RequestOf(Shell::ViewContext const& context);

    void OnGameViewOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious, GameEventPtr const& game,
        EventRoundPtr const& round, RoundGroupPtr const& group) override;
    void OnCurrentGameChanged(
        GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group) override;
    void OnClose() override { _roundSummaryMediaWidget->OnClose(); }

    ErrorPtr RefreshView(GameEventPtr const& game, EventRoundPtr const& round, int tab);
    void SetupButtons(GameEventPtr const& game, EventRound const& round);
    void SetupTabs(GameEventPtr const& game, EventRoundPtr const& round, int tab);
    void TrySetupAd();
    void RefreshActiveContentView();
    Task<> RefreshReactions(Social::ReactorPagerPtr pager);
    Task<> RefreshStats(bool isAllowed);
    Task<> TrySendHCPRound();

    void OnClick_Previous();
    Task<> OnClick_SendHCPRound();
    void OnClick_OpenPostRoundSummary() { Router::Next("/legacyroundsummary/true"); }
    void OnClick_Share() { Router::Next(Format::Text("/round/sharescorecard/{0}", _roundId)); }
    void OnClick_Statistics();
    void OnClick_OpenLikes();

    bool IsPrimary() const { return _slidingTabIndicator->ActiveTabIndex() == 0; }

    Handle<Controls::PageState> _state;
    Handle<CanvasGroup> _contentCg;
    Handle<RoundSummaryViewRoundInfo> _roundInfo;
    Handle<RoundSummaryViewScoresWidget> _roundSummaryScoresWidget;
    Handle<RoundSummaryTeamInfoWidget> _roundSummaryTeamInfoWidget;
    Handle<RoundSummaryPlayersWidget> _roundSummaryPlayers;
    Handle<RoundSummaryScorecardsElement> _scorecards;
    Handle<ScorecardCourseInfo> _courseInfo;
    Handle<RoundSummaryGameButtons> _roundSummaryGameButtons;
    Handle<Node> _statistics;
    Handle<Statistics::ScoreStatisticsChart> _statisticsWidget;
    Handle<Media::RoundSummaryMediaWidget> _roundSummaryMediaWidget;
    Handle<Ads::NativeAdFeed> _nativeAd;
    Handle<Controls::SlidingTabIndicator> _slidingTabIndicator;
    Handle<Label> _primaryGameFormat;
    Handle<Label> _sideGameFormat;
    Handle<Node> _reactionsButton;
    Handle<Social::ReactionsRow> _reactionsRow;
    Handle<ScrollView> _scrollRect;
    Handle<Node> _sendHCPRoundButton;
    Handle<Node> _replaySummaryButton;
    Handle<Node> _shareButtonTopBar;

    float _fadeInDuration = 0.45f;
    Request _shown;
    int64_t _userId = 0;
    int64_t _roundId = 0;
    std::optional<ScorecardsData> _primaryData;
    std::optional<ScorecardsData> _sideData;
    std::array<std::string, 2> _placesInRound; // In the primary and the side format, for a tournament.
    Social::ReactorPagerPtr _reactions;
    LatestLoad _reactionsLoad{this};
    LatestLoad _statsLoad{this};
    LatestLoad _handicapCheck{this};
};

namespace {

// A team stands for the signed-in member, else for its first. Only one without members stays the subject.
int64_t ChooseSubject(GameEvent const& game, int64_t roundId, int64_t id)
{
    auto const members = game.GetTeamById(id) ? PlayedGroups::GetMembers(game, roundId, id) : std::vector<PlayerPtr>();
    for (auto const& member : members) {
        if (member->UserId == SignedInUserId())
            return member->UserId;
    }
    return members.empty() ? id : members.front()->UserId;
}

std::optional<ScorecardsData> GetCards(GameEvent const& game, EventRound const& round, int64_t subject, bool isPrimary)
{
    auto const format = isPrimary ? round.PrimaryGame() : round.SecondaryGame();
    auto const leaderboard = GameEngineBridge::GetLeaderboard(isPrimary);
    if (!leaderboard || !Formats::IsSet(format) || (game.GetTeamById(subject) && !Formats::IsTeamGame({format})))
        return std::nullopt;
    return LeaderboardWrapperExtensions::GetScorecards(*leaderboard, game, round.Id(), subject);
}

// The places of the subject in the two formats of a tournament's round, as the history has them.
std::array<std::string, 2> GetPlacesInRound(GameEvent& game, EventRound const& round, int64_t subject)
{
    std::array<std::string, 2> places;
    if (!game.IsMultiround || ScoreUtils::CountHiddenHoles(round) > 0)
        return places;
    RoundAlone const alone(game, round.Id());
    for (bool const isPrimary : {true, false}) {
        auto const data = GetCards(game, round, subject, isPrimary);
        if (data && data->Cards.size() == 1)
            places[isPrimary ? 0 : 1] = data->Cards.front()->Position;
    }
    return places;
}

Social::ReactorPagerPtr GetReactors(GameEvent const& game, int64_t roundId, int64_t userId, int64_t format)
{
    using Social::ReactionService;
    bool const isTeamGame = Formats::IsTeamGame({format});
    bool const isMatch = Formats::IsMatchPlayFormat({format});
    if (isTeamGame && isMatch) {
        auto const group = game.GetGroupByUserId(roundId, userId);
        return ReactionService::GetReactorPagerForRoundGroup(roundId, group ? group->Id() : 0);
    }
    if (isTeamGame || isMatch) {
        auto const team = PlayedGroups::GetTeam(game, roundId, userId);
        return ReactionService::GetReactorPagerForRoundTeam(roundId, team ? team->Id : 0);
    }
    return ReactionService::GetReactorPagerForRoundUser(roundId, userId);
}

void LogError(ErrorPtr const& error, std::string_view step)
{
    Services::Need<GameService>().Analytics.Error(error);
    error->DebugLog(Format::Text("GameSummaryView.{0}: ", step));
}

}

RoundSummaryView::Request RoundSummaryView::RequestOf(Shell::ViewContext const& context)
{
    return {.RoundId = StringExtensions::AsLong(context.GetParamOrDefault("roundid")),
        .SubjectId = StringExtensions::AsLong(context.GetParamOrDefault("userid")),
        .ViewerId = SignedInUserId()};
}

void RoundSummaryView::OnGameViewOpen(Shell::ViewContext const& context, bool /*isPrevious*/)
{
    if (RequestOf(context) != _shown)
        _state->ShowLoading();
}

void RoundSummaryView::OnOpen(Shell::ViewContext const& context, bool isPrevious, GameEventPtr const& game,
    EventRoundPtr const& round, RoundGroupPtr const& /*group*/)
{
    auto const request = RequestOf(context);
    bool const isSame = std::exchange(_shown, request) == request;
    bool const isReturn = isPrevious && isSame;
    GameManager::SetIsEditing(false); // Whatever was opened from here has ended.
    if (!isSame)
        _statistics->SetActive(false); // Else they stay until the new ones are there, and the page keeps its place.
    _roundId = request.RoundId;
    _userId = ChooseSubject(*game, _roundId, request.SubjectId);
    if (auto const error = RefreshView(game, round, isReturn ? _slidingTabIndicator->ActiveTabIndex() : 0)) {
        _shown = {};
        LogError(error->SetSource("RoundSummaryView::TryRefreshView"), "TryRefreshView");
        Controls::FailedPage::Cover(*this, error);
        return;
    }
    _state->ShowContent();
    bool const isOwnRound = _userId == SignedInUserId() && game->HasPlayerInRound(_userId, _roundId);
    _roundSummaryMediaWidget->Setup(*game, round, /*populateWidget=*/!isReturn, isOwnRound);
    if (!isReturn)
        _scrollRect->SetVerticalPosition(1);
    if (!isSame) {
        _contentCg->SetAlpha(0);
        Tweens::Fade(_contentCg.Get(), 1, _fadeInDuration)->SetEase(Ease::OutCubic);
    }
    if (!isPrevious && (_primaryData || _sideData) && context.RouteParams.contains("enablehandicap"))
        TaskUtils::Forget(TrySendHCPRound());
}

// Somebody has corrected a score, or has ended the round.
void RoundSummaryView::OnCurrentGameChanged(
    GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& /*group*/)
{
    if (RequestOf(ViewContext()) == _shown && round && round->Id() == _roundId)
        (void)RefreshView(game, round, _slidingTabIndicator->ActiveTabIndex());
}

ErrorPtr RoundSummaryView::RefreshView(GameEventPtr const& game, EventRoundPtr const& round, int tab)
{
    if (!round || round->Id() != _roundId || _userId == 0)
        return Error::InvalidRound();

    bool const isOnlooker = _userId == SignedInUserId() && !game->HasPlayerInRound(_userId, _roundId);
    _primaryData = isOnlooker ? std::nullopt : GetCards(*game, *round, _userId, /*isPrimary=*/true);
    _sideData = isOnlooker ? std::nullopt : GetCards(*game, *round, _userId, /*isPrimary=*/false);
    if (!isOnlooker && !_primaryData && !_sideData)
        return Error::InvalidGame();
    _placesInRound = GetPlacesInRound(*game, *round, _userId);

    _roundInfo->Setup(game, round);
    _roundSummaryPlayers->Setup(*game);
    TrySetupAd();
    SetupButtons(game, *round);
    SetupTabs(game, round, tab);
    RefreshActiveContentView();
    TaskUtils::Forget(RefreshStats(!isOnlooker && !Formats::IsTeamGame({round->PrimaryGame()})));
    return nullptr;
}

void RoundSummaryView::SetupButtons(GameEventPtr const& game, EventRound const& round)
{
    using namespace Game::GameFormat;
    bool const isParticipant = game->HasPlayerInRound(SignedInUserId(), _roundId);
    bool const isOwnRound = isParticipant && _userId == SignedInUserId();
    bool const isIndividual =
        round.PrimaryGame() == StrokePlayIndividual || round.PrimaryGame() == StablefordIndividual;
    _roundSummaryGameButtons->Setup(*game, _roundId, isParticipant, _userId);
    _shareButtonTopBar->SetActive(isOwnRound);
    _replaySummaryButton->SetActive(isOwnRound && isIndividual && round.HolesType() == HolesType::Full18);
    GroupRound const group{game, game->GetRoundById(_roundId), game->GetGroupByUserId(_roundId, _userId)};
    _sendHCPRoundButton->SetActive(isOwnRound && Handicaps::WHSGameUtils::HasEnoughHoles(game, _userId, _roundId)
        && Services::Need<Handicaps::WHSService>().IsGameEligibleForHCPRound(
            game, _roundId, GameManager::CurrentRoundId())
        // The leaderboard of a running match leads here, too.
        && (group.IsClosed() || group.IsComplete() || GameTimeUtils::IsForgotten(round)));
}

void RoundSummaryView::SetupTabs(GameEventPtr const& game, EventRoundPtr const& round, int tab)
{
    _primaryGameFormat->SetText(BoardContext{game, round, /*IsPrimary=*/true}.FormatTitle());
    _sideGameFormat->SetText(BoardContext{game, round, /*IsPrimary=*/false}.FormatTitle());
    _slidingTabIndicator->GetNode()->SetActive(_primaryData || _sideData);
    _slidingTabIndicator->ToggleTab(0, _primaryData.has_value());
    _slidingTabIndicator->ToggleTab(1, _sideData.has_value());
    bool const showsSide = _sideData && (tab == 1 || !_primaryData);
    _slidingTabIndicator->Init(showsSide ? 1 : 0, [this](int, int) { RefreshActiveContentView(); });
    _slidingTabIndicator->UpdateIndicatorNextFrame();
}

void RoundSummaryView::TrySetupAd()
{
    constexpr auto Unit = Ads::InHouseAdUnit::GameSummary;
    auto const user = Shell::SignedInUser();
    bool const hasAd =
        !(user && user->HideAds) && Services::Need<Ads::AdManager>().HasAd(Unit, /*fetchIfNotFound=*/true);
    _nativeAd->GetNode()->SetActive(hasAd);
    if (hasAd)
        _nativeAd->Initialize(Unit);
}

void RoundSummaryView::RefreshActiveContentView()
{
    auto const& game = *GameManager::Current();
    auto const round = game.GetRoundById(_roundId);
    if (!round)
        return;
    auto const& cards = IsPrimary() ? _primaryData : _sideData;
    auto const data = cards.value_or(ScorecardsData());
    if (cards)
        _scorecards->Setup(data, game, *round, _userId);
    else
        _scorecards->GetNode()->SetActive(false);
    _courseInfo->GetNode()->SetActive(_courseInfo->HasDisplayedValues());
    _roundSummaryScoresWidget->Setup(game, data, *round, IsPrimary(), _placesInRound[IsPrimary() ? 0 : 1]);
    _roundSummaryTeamInfoWidget->Setup(_userId, game, *round, IsPrimary());
    auto const format = IsPrimary() ? round->PrimaryGame() : round->SecondaryGame();
    TaskUtils::Forget(RefreshReactions(cards ? GetReactors(game, _roundId, _userId, format) : nullptr));
}

Task<> RoundSummaryView::RefreshReactions(Social::ReactorPagerPtr pager)
{
    _reactionsLoad.Cancel();
    _reactions = pager;
    _reactionsButton->SetActive(false);
    if (!pager)
        co_return;
    co_await _reactionsLoad.Only(pager->Next());
    while (pager->HasError()) {
        Analytics::LogError(pager->Error());
        co_await _reactionsLoad.Also(Api::Connection::UntilBack());
        co_await _reactionsLoad.Also(pager->TryAgain());
    }
    _reactionsButton->SetActive(pager->TotalCount() > 0);
    _reactionsRow->Refresh(pager.get());
}

void RoundSummaryView::OnClick_OpenLikes()
{
    Analytics::Log("ScorecardReactorListOpen", {{"source", "RoundSummaryView"}});
    Social::BottomMenuReactionsOverlay::Open(_reactions, {.Fetches = false});
}

Task<> RoundSummaryView::RefreshStats(bool isAllowed)
{
    using namespace Statistics;
    _statsLoad.Cancel();
    if (!isAllowed)
        co_return _statistics->SetActive(false);
    auto const stats =
        co_await _statsLoad.Only(StatsAPI::FetchRoundStatsById(_userId, _roundId, /*forceRefresh=*/true));
    if (stats.HasError()) {
        LogError(stats.Error(), "RefreshStats");
        // Without a network the card is all that a golfer expects.
        if (Api::Connection::StatusOf(*stats.Error()) != 0) {
            if (!Api::Connection::IsMissing(*stats.Error())) // Else the round tells that it has been deleted.
                PopupManager::Error(stats.Error());
            co_return;
        }
        co_await _statsLoad.Also(Api::Connection::UntilBack());
        TaskUtils::Forget(RefreshStats(isAllowed));
        co_return;
    }
    auto const all = stats.Value()->GetByTypeGroupAndPath(StatsListType::All);
    bool const hasHoles = all && all->HolesPlayed.value_or(0) > 0;
    _statistics->SetActive(hasHoles);
    if (hasHoles)
        _statisticsWidget->Setup(*all);
}

void RoundSummaryView::OnClick_Statistics()
{
    Router::Next(Format::Text("/roundsummarystatistics/{0}/round/{1}/primary", _userId, _roundId));
}

void RoundSummaryView::OnClick_Previous()
{
    if (!Router::History().GetPreviousEntry().IsGameView)
        GameManager::Clear();
    Router::PreviousOrDefault();
}

Task<> RoundSummaryView::OnClick_SendHCPRound()
{
    auto& whs = Services::Need<Handicaps::WHSService>();
    Analytics::Log("SendHCPRoundButton",
        {{"source", "RoundSummaryView"},
            {"provider", Handicaps::WHSProviderExtensions::ToServerString(whs.Manager.ProviderType())}});
    if (whs.Manager.IsLoggedIn())
        co_await TrySendHCPRound();
    else if (co_await PopupManager::Show("HCPAccountNotLinked") == "OK")
        whs.OpenProviderLogin(Handicaps::WHSService::RoutingIdentifierRoundSummary, whs.Rounds.OnHcpOverlayRequested);
}

Task<> RoundSummaryView::TrySendHCPRound()
{
    auto& rounds = Services::Need<Handicaps::WHSService>().Rounds;
    auto const error = co_await _handicapCheck.Only(
        rounds.IsGameHCPViable(GameManager::Current(), GameManager::CurrentRoundId(), /*ignoreLoginMessage=*/true));
    if (error) {
        Handicaps::WHSErrorPopups::ShowErrorPopup(error);
        co_return;
    }
    GameManager::SetIsEditing(true);
    if (!Router::Next("/handicap/sendscorecard/roundsummaryview"))
        GameManager::SetIsEditing(false);
}

MemberTable const& RoundSummaryView::Members()
{
    static auto const table = MemberTable::Of<RoundSummaryView, GameView>({
        Field<&RoundSummaryView::_state>(),
        Field<&RoundSummaryView::_contentCg>(),
        Field<&RoundSummaryView::_roundInfo>(),
        Field<&RoundSummaryView::_roundSummaryScoresWidget>(),
        Field<&RoundSummaryView::_roundSummaryTeamInfoWidget>(),
        Field<&RoundSummaryView::_roundSummaryPlayers>(),
        Field<&RoundSummaryView::_scorecards>(),
        Field<&RoundSummaryView::_courseInfo>(),
        Field<&RoundSummaryView::_roundSummaryGameButtons>(),
        Field<&RoundSummaryView::_statistics>(),
        Field<&RoundSummaryView::_statisticsWidget>(),
        Field<&RoundSummaryView::_roundSummaryMediaWidget>(),
        Field<&RoundSummaryView::_nativeAd>(),
        Field<&RoundSummaryView::_slidingTabIndicator>(),
        Field<&RoundSummaryView::_primaryGameFormat>(),
        Field<&RoundSummaryView::_sideGameFormat>(),
        Field<&RoundSummaryView::_reactionsRow>(),
        Field<&RoundSummaryView::_reactionsButton>(),
        Field<&RoundSummaryView::_scrollRect>(),
        Field<&RoundSummaryView::_sendHCPRoundButton>(),
        Field<&RoundSummaryView::_replaySummaryButton>(),
        Field<&RoundSummaryView::_shareButtonTopBar>(),
        Handler<&RoundSummaryView::OnClick_Previous>(),
        Handler<&RoundSummaryView::OnClick_SendHCPRound>(),
        Handler<&RoundSummaryView::OnClick_OpenPostRoundSummary>(),
        Handler<&RoundSummaryView::OnClick_Share>(),
        Handler<&RoundSummaryView::OnClick_OpenLikes>(),
        Handler<&RoundSummaryView::OnClick_Statistics>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RoundSummaryView>("RoundSummaryView");

}
