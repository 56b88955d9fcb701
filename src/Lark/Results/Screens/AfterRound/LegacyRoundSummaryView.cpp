/*
 * Runs the screen that closes a round or shows it again later. OnGameViewOpen reads how the view
 * was opened and clears the previous visit, and OnOpen then starts Load. Load ends the round if
 * asked, listens for later syncs and reaches PopulateUI, either directly or through LoadFigures.
 * Each sync runs LoadFigures again, so PopulateUI has to work on a view that is already filled.
 * The data comes from two sides: the game in GameManager gives the card and hole scores, and the
 * fetched figures give the history around them.
 */
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Achievements/Services/MotivationalEngine.h"
#include "Lark/Ads/Screens/AdElement.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/GameSession/Model/ScorecardExtensions.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Results/Model/DeviceRoundStats.h"
#include "Lark/Results/Screens/AfterRound/AfterRoundWidgets.h"
#include "Lark/Results/Screens/AfterRound/RoundSummaryFigures.h"
#include "Lark/Results/Screens/AfterRound/RoundSummaryScrolling.h"
#include "Lark/Results/Screens/AfterRound/RoundSummarySponsorOverlay.h"
#include "Lark/Results/Screens/Cards/RoundEnd.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Screens/ScoreStatisticsChart.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/LatestLoad.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

#include <optional>
#include <utility>

namespace Lark::Results {

using namespace Game;
using namespace GameSession;
using namespace Stage;
using namespace Statistics;
using Shell::SignedInUserId;

// What a golfer sees on finishing a round; and again from the round's summary, as a revisit. It ends the round if
// RoundEnd says so.
class LegacyRoundSummaryView final : public GameSession::GameView, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    // Leaving goes through OnClick_Close, which the back button shares.
    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override;

private:
    void OnGameViewOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious, GameEventPtr const& game,
        EventRoundPtr const& round, RoundGroupPtr const& group) override;
    // The subscription's callback holds a bare pointer to this view, and would go on loading
    // figures for it after it has closed.
    void OnClose() override { _synced.End(); }

    Task<> Load(bool endsRound);
    Task<> LoadFigures();
    void PopulateUI(RoundSummaryFigures const& figures);
    void FadeInContent();
    Task<> OnClick_Close();

    Handle<Controls::PageState> _state;
    Handle<CanvasGroup> _contentCg;
    Handle<Label> _motivationalText;
    Handle<RoundSummaryScoreWidget> _scoreWidget;
    Handle<RoundSummaryStatsWidget> _statsWidget;
    Handle<RoundSummaryScorecardWidget> _scorecardWidget;
    Handle<Statistics::ScoreStatisticsChart> _chart;
    Handle<RoundSummaryCourseReviewWidget> _reviewWidget;
    Handle<Ads::AdElement> _banner;
    Handle<RoundSummarySponsorOverlay> _sponsorOverlay;
    Handle<RoundSummaryScrolling> _scrolling;
    Handle<Node> _backButton;
    float _fadeInDuration = 0.24f;
    // False on a revisit. It decides where closing leads, whether the back button shows, whether
    // syncs are followed and how the scrolling starts.
    bool _exitToLandingPage = true;
    // Set in OnGameViewOpen and passed on by OnOpen, so it has to survive between the two.
    bool _endsRound = false;
    // Whether this visit has shown its content, so that a later refresh doesn't fade it in again.
    bool _isFilled = false;
    std::optional<Achievements::MotivationalEngine> _motivations; // Kept, as it counts what it has said.
    Subscription _synced;
    // Shared by the ending of the round and the fetching of figures, so that cancelling it covers
    // both steps.
    LatestLoad _load{this};
};

void LegacyRoundSummaryView::OnGameViewOpen(Shell::ViewContext const& context, bool /*isPrevious*/)
{
    _exitToLandingPage = !StringExtensions::AsBool(context.GetParamOrDefault("revisit"));
    // Consumed rather than just read, so that one request to end a round isn't acted on again at
    // the next opening.
    _endsRound = Storage::MemoryCache::Consume<bool>(RoundEnd::EndsRoundKey);
    _backButton->SetActive(!_exitToLandingPage);
    _state->ShowLoading();
    _isFilled = false;
    // A sync meant for the previous visit mustn't fill this one.
    _synced.End();
    _reviewWidget->Reset();
    _sponsorOverlay->Stop();
    _scrolling->Reset(/*mayContinue=*/true); // Nobody is held here while it loads.
}

void LegacyRoundSummaryView::OnOpen(Shell::ViewContext const& /*context*/, bool isPrevious,
    GameEventPtr const& /*game*/, EventRoundPtr const& round, RoundGroupPtr const& group)
{
    // Without a round or a group there is nothing to sum up, so neither the banner, the sponsor
    // nor the load is started.
    if (!round || !group) {
        _state->ShowEmpty();
        return;
    }
    _banner->TryShow();
    // Coming back to this view doesn't run the sponsor's overlay again, though the figures are
    // still loaded.
    if (!isPrevious)
        _sponsorOverlay->TryRun();
    TaskUtils::Forget(Load(_endsRound));
}

Task<> LegacyRoundSummaryView::Load(bool endsRound)
{
    _load.Cancel();
    ErrorPtr unsent;
    if (endsRound) {
        // The round is ended before any figures are fetched, so that they can include it. An error
        // is kept rather than ending the method, because the golfer should still see a summary.
        unsent = co_await _load.Only(GameManager::Exit({.EndGame = true}));
        if (unsent)
            unsent->DebugLog("RoundSummaryView::OnOpen: ");
    }

    // A round that was ended without a network reaches the server later, and a marker may still correct a score.
    if (_exitToLandingPage) {
        // Added only after the exit: LoadFigures follows below in any case, so a sync during the
        // exit needs no reload of its own. If the round couldn't be sent, this is what later
        // brings in the figures.
        _synced = GameManager::OnGameSyncedToServer().Add(
            [this](auto const&, auto const&, auto const&) { TaskUtils::Forget(LoadFigures()); });
    }

    if (unsent) // The server's figures wouldn't know of this round.
        PopulateUI({});
    else
        co_await LoadFigures();
}

Task<> LegacyRoundSummaryView::LoadFigures()
{
    RoundSummaryFigures figures;
    // Read again on each load, as a sync may call this long after opening. Without a round the
    // empty figures go on to PopulateUI, which shows the empty state.
    if (auto const round = GameManager::CurrentRound()) {
        // The review loads on its own and isn't waited for, so a slow answer doesn't hold up the
        // rest. A simulator round asks for none.
        if (!round->IsSimulator())
            TaskUtils::Forget(_reviewWidget->Setup(round->CourseId(), SignedInUserId()));
        figures = co_await _load.Only(RoundSummaryFigures::Fetch(SignedInUserId(), round->Id(), round->CourseId()));
    }
    PopulateUI(figures);
}

// Fills every widget from the current game and whatever figures there are. Empty figures are
// allowed: the score and the round's statistics can come from the game alone, and only the
// comparisons are missing.
void LegacyRoundSummaryView::PopulateUI(RoundSummaryFigures const& figures)
{
    auto const game = GameManager::Current();
    auto const round = GameManager::CurrentRound();
    // The game is used only once a round is known to exist, and the check of the course below then
    // covers a missing round too.
    auto const course = round ? game->GetCourseById(round->CourseId()) : nullptr;
    if (!course) {
        _state->ShowEmpty();
        return;
    }
    auto const userId = SignedInUserId();
    auto const leaderboard = GameEngineBridge::GetLeaderboard(/*primary=*/true);
    // Stays null if there is no leaderboard or the golfer isn't on it. The variable holds the card
    // while the widgets get bare pointers to it.
    auto const card =
        leaderboard ? LeaderboardWrapperExtensions::GetWithPlayerId(leaderboard->Players, userId) : nullptr;
    bool const fullRound = GameScoringUtils::IsHoleScoresEnteredForPlayer(game, userId, round->Id());
    // A record without holes says nothing of the round, so the statistics are counted from the
    // hole scores in the game. That happens after a failed fetch or an unsent round, while a
    // record with 18 holes is used as it is.
    auto stats = RecordOf(figures.Round);
    if (stats.HolesPlayed.value_or(0) == 0)
        stats = CountRoundStats(game->GetHoleScoresByUserId(round->Id(), userId), *course);

    if (!_motivations)
        _motivations.emplace(Services::Need<Storage::AppData>());
    _motivationalText->SetText(figures.GetGreeting(*_motivations, card.get(), round->Id(), fullRound));
    _scoreWidget->Setup(figures.Course, card.get(), fullRound);
    _statsWidget->Setup(stats, figures.Goal.get(), fullRound);
    _scorecardWidget->Setup(*course, card.get(), figures.Eclectic);
    _chart->Setup(stats);
    // The exchange returns the old value, so the first filling of a visit fades in and later ones
    // only replace the numbers.
    if (!std::exchange(_isFilled, true))
        FadeInContent();
}

void LegacyRoundSummaryView::FadeInContent()
{
    // The content is shown and made transparent in the same step, so it doesn't flash at full
    // strength before the fade.
    _state->ShowContent();
    _contentCg->SetAlpha(0);
    Tweens::Fade(_contentCg.Get(), 1, _fadeInDuration)->SetEase(Ease::OutCubic);
    // After a finished round the scrolling starts with mayContinue off, unlike during loading. A
    // revisit may continue at once.
    _scrolling->Reset(/*mayContinue=*/!_exitToLandingPage);
}

Task<> LegacyRoundSummaryView::OnClick_Close()
{
    // A revisit only steps back, as its round isn't being left. After a finished round GameManager
    // does the routing as part of its exit.
    if (!_exitToLandingPage)
        Shell::Router::PreviousOrDefault();
    else if (auto const error = co_await GameManager::Exit({.RouteToLandingPage = true}))
        error->DebugLog("RoundSummaryView::OnClick_Close: ");
}

void LegacyRoundSummaryView::OnBackNavigationRequested()
{
    // Until the sponsor's overlay is complete the request is dropped, not remembered, so the
    // golfer has to ask again.
    if (_sponsorOverlay->IsComplete())
        TaskUtils::Forget(OnClick_Close());
}

MemberTable const& LegacyRoundSummaryView::Members()
{
    static auto const table = MemberTable::Of<LegacyRoundSummaryView, GameView>({
        Field<&LegacyRoundSummaryView::_state>(),
        Field<&LegacyRoundSummaryView::_contentCg>(),
        Field<&LegacyRoundSummaryView::_motivationalText>(),
        Field<&LegacyRoundSummaryView::_scoreWidget>(),
        Field<&LegacyRoundSummaryView::_statsWidget>(),
        Field<&LegacyRoundSummaryView::_scorecardWidget>(),
        Field<&LegacyRoundSummaryView::_chart>(),
        Field<&LegacyRoundSummaryView::_reviewWidget>(),
        Field<&LegacyRoundSummaryView::_banner>(),
        Field<&LegacyRoundSummaryView::_sponsorOverlay>(),
        Field<&LegacyRoundSummaryView::_scrolling>(),
        Field<&LegacyRoundSummaryView::_backButton>(),
        Handler<&LegacyRoundSummaryView::OnClick_Close>(),
    });
    return table;
}

// Registers the view under its name while the program's statics are initialised.
static auto const Registered = Stage::ComponentType::Add<LegacyRoundSummaryView>("LegacyRoundSummaryView");

}
