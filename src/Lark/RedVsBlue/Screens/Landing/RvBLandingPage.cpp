#include <algorithm>

#include "Core/TaskUtils.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Api/Connection.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/LiveResults.h"
#include "Lark/GameSession/Services/LostRound.h"
#include "Lark/RedVsBlue/Screens/Rounds/RvBRoundConfig.h"
#include "Lark/RedVsBlue/Screens/RvBGameView.h"
#include "Lark/RedVsBlue/Screens/Standing/RvBScoringWidget.h"
#include "Lark/RedVsBlue/Services/RvBUtils.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/WhilePageIsOpen.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/Creation/TournamentCreatedOverlay.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Tournaments/Screens/Landing/EventLandingPage.h"
#include "Lark/Tournaments/Screens/Landing/EventOnboarding.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::RedVsBlue {

using Game::RelatedGame;
using Game::SuperGameEvent;
using Game::SuperGameEventPtr;
using GameSession::GameService;
using Shell::LoadingIndicator;
using Shell::Router;
using Tournaments::EventLandingPage;
using Tournaments::RoundSummary;
namespace EventScreens = Tournaments::EventScreens;
namespace RvBRoundState = Game::RvBRoundState;

namespace {

RoundSummary::State StateOf(Game::RelatedRound const& round, bool isAdmin)
{
    using enum RoundSummary::State;
    if (round.State == RvBRoundState::CreateGroupings)
        return isAdmin ? CreateGroupings : None;
    if (round.State == RvBRoundState::Finished)
        return Finished;
    if (round.State == RvBRoundState::Scoring)
        return Scoring;
    return round.State == RvBRoundState::Open ? Open : None;
}

EventLandingPage::Progress ProgressOf(SuperGameEvent const& event)
{
    EventLandingPage::Progress progress{
        .IsFinished = !event.Children.empty(), .DaysLeft = Game::GameTimeUtils::DaysUntil(event)};
    for (RelatedGame const& game : event.Children) {
        progress.IsFinished &= !game.Rounds.empty();
        for (auto const& round : game.Rounds) {
            progress.IsFinished &= round.State == RvBRoundState::Finished;
            progress.IsLive |= round.State == RvBRoundState::Scoring || round.State == RvBRoundState::Finished;
            progress.IsOpen |= round.State == RvBRoundState::Open;
        }
    }
    return progress;
}

}

// The home of a Red-vs-Blue event: its standing, rounds, players and sides.
class RvBLandingPage final : public RvBGameView, public IRefreshable {
public:
    static MemberTable const& Members();

    void Refresh() override { TaskUtils::Forget(Reload()); }

private:
    void OnEventOpen(Shell::ViewContext const& context, bool isPrevious, SuperGameEventPtr const& superGame) override;
    void OnCurrentSuperGameChanged(SuperGameEventPtr const& superGame) override;
    void OnClose() override
    {
        _live.End();
        _page->Close();
    }

    std::vector<RoundSummary> Summarize(SuperGameEvent const& event) const;
    void SetTeams(SuperGameEvent const& event);
    static Task<ErrorPtr> RefreshUnasked();
    Task<> Reload();
    Task<> AddRound(bool isFirst);
    void OnFirstRoundConfigured();

    Task<> OnClick_AddRound() { return AddRound(/*isFirst=*/false); }
    void OnClick_EditDescription() { Router::Next("/rvb/description"); }
    void OnClick_OpenPlayerPool() { Router::Next("/rvb/playerpool"); }
    void OnClick_OpenTeamManagement() { Router::Next("/rvb/superteams"); }

    Handle<EventLandingPage> _page;
    Handle<RvBScoringWidget> _standing;
    Handle<Stage::Label> _teamAmount;
    Handle<Stage::Node> _addTeamsButton;

    Subscription _live;
    Stage::LatestLoad _adding{this};
};

void RvBLandingPage::OnEventOpen(Shell::ViewContext const&, bool, SuperGameEventPtr const& superGame)
{
    if (superGame->Id() == 0) {
        Router::Default();
        return EventScreens::ShowAndReport(Error::InvalidGame(), "RvBLandingPage::OnOpen");
    }
    _page->Open(*superGame);
    OnCurrentSuperGameChanged(superGame);
    if (superGame->IsCreator(Shell::SignedInUserId()) && superGame->Children.empty()) {
        Tournaments::TournamentCreatedOverlay::Open(
            "UI/Overlays/RvBTournamentCreatedOverlay", [this] { TaskUtils::Forget(AddRound(/*isFirst=*/true)); });
    }
    Services::Need<GameService>().Analytics.TrackRvBTournament(superGame);

    // Scores change the standing and the state of a round, but not the event's version.
    _live = Services::Need<GameSession::LiveResults>().Follow(RefreshUnasked);
}

void RvBLandingPage::OnCurrentSuperGameChanged(SuperGameEventPtr const& superGame)
{
    if (superGame->Id() == 0)
        return;
    _page->Show(superGame, CanEdit(), ProgressOf(*superGame), Summarize(*superGame));
    _standing->Setup(superGame);
    SetTeams(*superGame);
}

std::vector<RoundSummary> RvBLandingPage::Summarize(SuperGameEvent const& event) const
{
    bool const isSpectator = !CanEdit() && !event.HasPlayer(Shell::SignedInUserId());
    std::vector<RoundSummary> summaries;
    for (RelatedGame const& game : event.Children) {
        if (game.Rounds.empty())
            continue;
        auto const& round = game.Rounds.front();
        auto const open = [isSpectator, gameId = game.Id, roundId = round.Id] {
            auto& routing = Services::Need<GameService>().Routing;
            if (isSpectator)
                routing.RouteToLeaderboards(roundId);
            else
                routing.RouteToRvBRound(gameId);
        };
        summaries.push_back({.Order = round.Order,
            .Format = EventScreens::FormatTitle(round.PrimaryGame),
            .CourseAndClub = EventScreens::CourseAndClub(round.Course.Name, round.Course.ClubName),
            .StartTime = Game::GameTimeUtils::GetAdjustedTimeForRound(round),
            .Status = StateOf(round, CanEdit()),
            .Open = open});
    }
    return summaries;
}

// Only the organiser is told how far the sides are.
void RvBLandingPage::SetTeams(SuperGameEvent const& event)
{
    bool const isCreator = event.IsCreator(Shell::SignedInUserId());
    auto const mannedCount = std::ranges::count_if(
        event.GetTeams(), [&](auto const& side) { return !event.GetPlayersByTeamId(side->Id).empty(); });
    bool const isReady = event.GetPlayersWithoutTeam().empty();
    _addTeamsButton->SetActive(isCreator && mannedCount == 0);
    _teamAmount->GetNode()->SetActive(isCreator && mannedCount > 0);
    _teamAmount->SetText(
        isReady ? "<size=40>" + Texts::ScriptLocalization::Get("Ready") + "</size>" : std::to_string(mannedCount));
    _teamAmount->SetColor(Shell::ColorManager::GetColor(isReady ? "CVGREEN" : "TEXT_LIGHT_GRAY"));
}

Task<> RvBLandingPage::Reload()
{
    LoadingIndicator::Scope const loading;
    auto const error =
        co_await Shell::WhilePageIsOpen(Services::Need<GameService>().RvBService.Refresh(/*forceSync=*/false));
    EventScreens::ShowRefreshFailure(error, "RvBLandingPage::Refresh");
}

Task<ErrorPtr> RvBLandingPage::RefreshUnasked()
{
    auto const error =
        co_await Shell::WhilePageIsOpen(Services::Need<GameService>().RvBService.Refresh(/*forceSync=*/false));
    if (EventScreens::IsDeleted(error)) {
        EventScreens::ShowRefreshFailure(error, "RvBLandingPage::RefreshUnasked");
    } else if (error && Api::Connection::IsForbidden(*error)) {
        LeaveRound(GameSession::LostRound::Closed);
    }
    co_return error;
}

// The first round joins the event at once, the others when their set-up ends.
Task<> RvBLandingPage::AddRound(bool isFirst)
{
    LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    auto const event = CurrentSuperGame();
    auto game = co_await _adding.Only(RvBUtils::CreateRoundForSuperGame(event));
    if (isFirst && !game.HasError())
        game = co_await _adding.Only(RvBUtils::AddRoundToSuperGame(game.Value(), event));
    if (game.HasError())
        co_return EventScreens::ShowAndReport(game.Error(), "RvBLandingPage::AddRound");

    std::function<void()> onClose;
    if (isFirst)
        onClose = [this] { OnFirstRoundConfigured(); };
    RvBRoundConfig::Open(game.Value(), game.Value()->Rounds.front(), Tournaments::RoundConfigPage::Date,
        {.IsNewRound = true, .IsFirstRound = isFirst, .OnClose = onClose});
}

void RvBLandingPage::OnFirstRoundConfigured()
{
    TaskUtils::Forget(ForceSyncGame());
    Tournaments::RvBLandingOnboarding::TryShow(*GetNode());
}

MemberTable const& RvBLandingPage::Members()
{
    static auto const table = MemberTable::Of<RvBLandingPage, RvBGameView>({
        Field<&RvBLandingPage::_page>(),
        Field<&RvBLandingPage::_standing>(),
        Field<&RvBLandingPage::_teamAmount>(),
        Field<&RvBLandingPage::_addTeamsButton>(),
        Handler<&RvBLandingPage::OnClick_AddRound>(),
        Handler<&RvBLandingPage::OnClick_EditDescription>(),
        Handler<&RvBLandingPage::OnClick_OpenPlayerPool>(),
        Handler<&RvBLandingPage::OnClick_OpenTeamManagement>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RvBLandingPage>("RvBLandingPage");

}
