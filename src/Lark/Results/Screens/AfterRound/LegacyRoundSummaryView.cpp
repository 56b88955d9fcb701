#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Achievements/Services/MotivationalEngine.h"
#include "Lark/Ads/Screens/AdElement.h"
#include "Lark/Ads/Services/AdsAPI.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/GameSession/Model/ScorecardExtensions.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Media/Services/MediaStoreService.h"
#include "Lark/Play/Screens/GameView.h"
#include "Lark/Results/Model/DeviceRoundStats.h"
#include "Lark/Results/Screens/AfterRound/AfterRoundWidgets.h"
#include "Lark/Results/Screens/AfterRound/RoundSummarySponsorOverlay.h"
#include "Lark/Results/Screens/ScoreStatisticsChart.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Statistics/Services/MilestoneAPI.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/LatestLoad.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"
#include "Stage/TweenSlot.h"

#include <algorithm>
#include <array>
#include <utility>

namespace Lark::Results {

using namespace Game;
using namespace GameSession;
using namespace Stage;
using namespace Statistics;
using Shell::SignedInUserId;
using Texts::ScriptLocalization::Get;

namespace {

// What the server adds to the summary. Whatever has failed is null or empty.
struct ServerFigures {
    StatsListPtr Round;
    StatsListPtr Course;
    StatsListPtr Overall;
    std::vector<EclecticHole> Eclectic;
    UserMilestonePtr Goal;
};

// All are asked for at once, so that a bad connection costs one wait.
Task<ServerFigures> FetchFigures(int64_t userId, int64_t roundId, int64_t courseId)
{
    auto const round = StatsAPI::FetchRoundStatsById(userId, roundId, /*forceRefresh=*/true);
    auto const course = StatsAPI::FetchCourseStatsById(userId, courseId, /*forceRefresh=*/true);
    auto const overall = StatsAPI::FetchUserStatsById(userId, /*filter=*/{}, /*forceRefresh=*/true);
    auto const eclectic = Courses::UserCoursesAPI::FetchRoundEclecticScorecard(userId, roundId);
    auto const goal = Services::Need<MilestoneAPI>().GetUserMilestone(userId, MilestoneTypes::HcpGoal);

    auto const listOf = [](auto const& result, char const* source) {
        if (result.HasError())
            result.Error()->Log(source);
        return result.HasError() ? nullptr : result.Value();
    };
    ServerFigures figures;
    figures.Round = listOf(co_await round, "RoundSummary::FetchRoundStats: ");
    figures.Course = listOf(co_await course, "RoundSummary::FetchCourseStats: ");
    figures.Overall = listOf(co_await overall, "RoundSummary::FetchUserStats: ");
    if (auto const result = co_await eclectic; result.HasError())
        result.Error()->Log("RoundSummary::LoadEclecticScorecard: ");
    else
        figures.Eclectic = result.Value();
    if (auto const result = co_await goal; !result.HasError())
        figures.Goal = result.Value();
    co_return figures;
}

Achievements::UserRoundContext GetContext(
    ServerFigures const& figures, Scorecard const* card, int64_t roundId, bool fullRound)
{
    using StringExtensions::AsInt;
    if (!fullRound)
        return {.StrokeCount = card ? AsInt(card->ActiveToPar) : 0, .AllTimeBest = 0, .RoundId = roundId};

    auto const& course = RecordOf(figures.Course);
    auto const& overall = RecordOf(figures.Overall);
    int const strokes = card ? AsInt(ScorecardExtensions::TotalScore(*card)) : 0;
    auto const average = RecordOf(figures.Course, StatsListType::Last, "10").StrokesPerRound;
    return {.StrokeCount = strokes,
        .AverageScore = strokes > 0 ? average.value_or(-1) : -1, // A round without a total beats no average.
        .AllTimeBest = overall.StrokesLow.value_or(-1),
        .CourseBest = course.StrokesLow.value_or(-1),
        .FullRound = true,
        .CoursePlayCount = course.RoundsPlayed.value_or(0),
        .RoundId = roundId,
        .AllTimeBestRoundId = overall.StrokesLow_RoundId.value_or(-1),
        .CourseBestRoundId = course.StrokesLow_RoundId.value_or(-1)};
}

std::string GetMotivational(Achievements::MotivationalEngine& engine, Achievements::UserRoundContext const& context)
{
    auto const term = context.AverageScore < 0 ? engine.PickSingle("RS_Motivational_Neutral_") : engine.Pick(context);
    auto const user = Shell::SignedInUser();
    auto const name =
        user && !user->FirstName().empty() ? Texts::Outside(user->FirstName()) : Get("LeaderBoardScorecardMatchPlay_3");
    return Get(term.value_or(""), "Thanks for the round! Hope you had a great time out there!", name);
}

}

// What a golfer sees on finishing a round, which it ends; and again from the round's summary, as a revisit.
class LegacyRoundSummaryView final : public Play::GameView, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override;

private:
    void OnGameViewOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious, GameEventPtr const& game,
        EventRoundPtr const& round, RoundGroupPtr const& group) override;
    void OnClose() override { _synced.End(); }

    void TryShowSponsorAds();
    Task<> Load(bool endsRound);
    Task<> LoadFigures();
    void PopulateUI(ServerFigures const& figures);
    void FadeInContent();
    void ShowContinueButton(bool isShown);
    void WarpButtons();

    void OnScroll();
    void OnClick_ScrollDown();
    Task<> OnClick_Close();

    Handle<Controls::PageState> _state;
    Handle<CanvasGroup> _contentCg;
    Handle<Label> _motivationalText;
    Handle<RoundSummaryScoreWidget> _scoreWidget;
    Handle<RoundSummaryStatsWidget> _statsWidget;
    Handle<RoundSummaryScorecardWidget> _scorecardWidget;
    Handle<ScoreStatisticsChart> _chart;
    Handle<RoundSummaryCourseReviewWidget> _reviewWidget;
    Handle<Ads::AdElement> _banner;
    Handle<RoundSummarySponsorOverlay> _sponsorOverlay;
    Handle<ScrollView> _scrollRect;
    Handle<CanvasGroup> _topBar;
    Handle<Node> _backButton;
    Handle<Node> _scrollDownButton;
    Handle<CanvasGroup> _continueButton;
    Handle<CanvasGroup> _bottomBarShadow;
    float _bottomBarOffset = 0.1f; // The scroll position below which the golfer may continue.
    float _contentBGOffset =
        300; // Scrolled this far, the picture has gone and the top bar covers what passes below it.
    float _fadeInDuration = 0.24f;
    float _continueButtonOpenedHeight = 144;
    float _continueButtonClosedHeight = 80;
    float _buttonAnimationDuration = 0.4f;
    float _buttonAnimationDelay = 0.2f;
    bool _exitToLandingPage = true;
    bool _isFilled = false;
    std::optional<Achievements::MotivationalEngine> _motivations; // Kept, as it counts what it has said.
    Subscription _synced;
    TweenSlot _scrollingDown;
    TweenSlot _warp;
    LatestLoad _load{this};
};

void LegacyRoundSummaryView::OnGameViewOpen(Shell::ViewContext const& context, bool /*isPrevious*/)
{
    _exitToLandingPage = !StringExtensions::AsBool(context.GetParamOrDefault("revisit"));
    _backButton->SetActive(!_exitToLandingPage);
    _state->ShowLoading();
    _topBar->SetAlpha(0);
    _isFilled = false;
    _synced.End();
    _reviewWidget->Reset();
    _sponsorOverlay->Stop();
    _scrollingDown.Kill();
    _scrollRect->IsVertical = true;
    ShowContinueButton(true); // Nobody is held here while it loads.
}

void LegacyRoundSummaryView::OnOpen(Shell::ViewContext const& /*context*/, bool isPrevious,
    GameEventPtr const& /*game*/, EventRoundPtr const& round, RoundGroupPtr const& group)
{
    if (!round || !group) {
        _state->ShowEmpty();
        return;
    }
    _banner->TryShow();
    if (!isPrevious)
        TryShowSponsorAds();
    TaskUtils::Forget(Load(/*endsRound=*/_exitToLandingPage && !isPrevious));
}

void LegacyRoundSummaryView::TryShowSponsorAds()
{
    static constexpr std::array<int64_t, 14> SponsoredCountries{
        14, 21, 58, 73, 74, 81, 104, 106, 151, 161, 196, 204, 205, 223};
    auto const user = Shell::SignedInUser();
    int64_t const countryId = user ? user->CountryId : 0;
    auto const ad = Services::Need<Ads::AdsAPI>().GetAd(Ads::PlacementLark::RoundSummaryVideo);
    auto const hide = [&](char const* reason) {
        Analytics::Log("RoundSummarySponsorAdHidden", {{"reason", reason}, {"countryId", countryId}});
    };

    std::string path;
    if (user && user->HideAds)
        hide("HideAds");
    else if (std::ranges::count(SponsoredCountries, countryId) == 0)
        hide("InvalidCountry");
    else if (!ad || !Services::Need<Media::MediaStoreService>().Videos.TryGetCached(ad->Url, path))
        hide("AdInvalid");
    else
        TaskUtils::Forget(_sponsorOverlay->Run(path));
}

Task<> LegacyRoundSummaryView::Load(bool endsRound)
{
    _load.Cancel();
    ErrorPtr unsent;
    if (endsRound) {
        unsent = co_await _load.Only(GameManager::Exit({.EndGame = true}));
        if (unsent)
            unsent->DebugLog("RoundSummaryView::OnOpen: ");
        Services::Need<UserRoundsService>().RefreshPagers();
    }

    // A round that was ended without a network reaches the server later, and a marker may still correct a score.
    if (_exitToLandingPage) {
        _synced = GameManager::OnGameSyncedToServer().Add([this](auto const&, auto const&, auto const&) {
            Services::Need<UserRoundsService>().RefreshPagers();
            TaskUtils::Forget(LoadFigures());
        });
    }

    if (unsent) // The server's figures wouldn't know of this round.
        PopulateUI({});
    else
        co_await LoadFigures();
}

Task<> LegacyRoundSummaryView::LoadFigures()
{
    ServerFigures figures;
    if (auto const round = GameManager::CurrentRound()) {
        if (!round->IsSimulator())
            TaskUtils::Forget(_reviewWidget->Setup(round->CourseId(), SignedInUserId()));
        figures = co_await _load.Only(FetchFigures(SignedInUserId(), round->Id(), round->CourseId()));
    }
    PopulateUI(figures);
}

void LegacyRoundSummaryView::PopulateUI(ServerFigures const& figures)
{
    auto const game = GameManager::Current();
    auto const round = GameManager::CurrentRound();
    auto const course = round ? game->GetCourseById(round->CourseId()) : nullptr;
    if (!course) {
        _state->ShowEmpty();
        return;
    }
    auto const userId = SignedInUserId();
    auto const leaderboard = GameEngineBridge::GetLeaderboard(/*primary=*/true);
    auto const card =
        leaderboard ? LeaderboardWrapperExtensions::GetWithPlayerId(leaderboard->Players, userId) : nullptr;
    bool const fullRound = GameScoringUtils::IsHoleScoresEnteredForPlayer(game, userId, round->Id());
    auto stats = RecordOf(figures.Round);
    if (stats.HolesPlayed.value_or(0) == 0)
        stats = CountRoundStats(game->GetHoleScoresByUserId(round->Id(), userId), *course);

    if (!_motivations)
        _motivations.emplace(Services::Need<Storage::AppData>());
    _motivationalText->SetText(GetMotivational(*_motivations, GetContext(figures, card.get(), round->Id(), fullRound)));
    _scoreWidget->Setup(figures.Course, card.get(), fullRound);
    _statsWidget->Setup(stats, figures.Goal.get(), fullRound);
    _scorecardWidget->Setup(*course, card.get(), figures.Eclectic);
    _chart->Setup(stats);
    if (!std::exchange(_isFilled, true))
        FadeInContent();
}

void LegacyRoundSummaryView::FadeInContent()
{
    _state->ShowContent();
    _scrollRect->SetVerticalPosition(1);
    _contentCg->SetAlpha(0);
    Tweens::Fade(_contentCg.Get(), 1, _fadeInDuration)->SetEase(Ease::OutCubic);
    ShowContinueButton(!_exitToLandingPage);
}

void LegacyRoundSummaryView::ShowContinueButton(bool isShown)
{
    _warp.Kill();
    _continueButton->SetAlpha(1);
    _continueButton->GetNode()->SetHeight(_continueButtonOpenedHeight);
    _continueButton->GetNode()->SetActive(isShown);
    _scrollDownButton->SetActive(!isShown);
}

// The button to continue takes the place of the one that scrolls down: it fades in flat, and then bounces open.
void LegacyRoundSummaryView::WarpButtons()
{
    auto const button = _continueButton->GetNode();
    if (!_scrollDownButton->IsActiveInHierarchy())
        return;
    ShowContinueButton(true);
    _continueButton->SetAlpha(0);
    button->SetHeight(_continueButtonClosedHeight);
    auto const grow = Tweens::Value(_continueButtonClosedHeight, _continueButtonOpenedHeight, _buttonAnimationDuration,
        [button](float height) { button->SetHeight(height); });
    _warp = Tweens::NewSequence()
                ->Append(Tweens::Fade(_continueButton.Get(), 1, _fadeInDuration))
                ->AppendInterval(_buttonAnimationDelay)
                ->Append(grow->SetEase(Ease::OutBounce))
                ->SetOwner(this);
}

void LegacyRoundSummaryView::OnScroll()
{
    constexpr float FadeDistance = 100;
    float const scrolled = _scrollRect->Content->AnchoredPosition().Y;
    _topBar->SetAlpha(std::clamp(1 + (scrolled - _contentBGOffset) / FadeDistance, 0.f, 1.f));
    float const position = _scrollRect->VerticalPosition();
    _bottomBarShadow->SetAlpha(std::clamp(position / _bottomBarOffset, 0.f, 1.f));
    if (position < _bottomBarOffset)
        WarpButtons();
}

void LegacyRoundSummaryView::OnClick_ScrollDown()
{
    Analytics::Log("RoundSummaryScrollDown", {{"action", "ScrollDown Button Clicked"}});
    float const position = _scrollRect->VerticalPosition();
    _scrollRect->StopMovement();
    _scrollRect->IsVertical = false; // A finger would fight the animation.
    _scrollingDown =
        Tweens::Value(position, 0.f, position, [this](float value) { _scrollRect->SetVerticalPosition(value); })
            ->SetEase(Ease::InOutCubic)
            ->SetOwner(this)
            ->OnComplete([this] {
                _scrollRect->IsVertical = true;
                WarpButtons();
            });
}

Task<> LegacyRoundSummaryView::OnClick_Close()
{
    if (!_exitToLandingPage)
        Shell::Router::PreviousOrDefault();
    else if (auto const error = co_await GameManager::Exit({.RouteToLandingPage = true}))
        error->DebugLog("RoundSummaryView::OnClick_Close: ");
}

void LegacyRoundSummaryView::OnBackNavigationRequested()
{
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
        Field<&LegacyRoundSummaryView::_scrollRect>(),
        Field<&LegacyRoundSummaryView::_topBar>(),
        Field<&LegacyRoundSummaryView::_backButton>(),
        Field<&LegacyRoundSummaryView::_scrollDownButton>(),
        Field<&LegacyRoundSummaryView::_continueButton>(),
        Field<&LegacyRoundSummaryView::_bottomBarShadow>(),
        Field<&LegacyRoundSummaryView::_bottomBarOffset>(),
        Handler<&LegacyRoundSummaryView::OnScroll>(),
        Handler<&LegacyRoundSummaryView::OnClick_ScrollDown>(),
        Handler<&LegacyRoundSummaryView::OnClick_Close>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<LegacyRoundSummaryView>("LegacyRoundSummaryView");

}
