/*
 * Drives the landing page of a multiround tournament. Opening checks the current game against the
 * route, opens the page and then takes the same path as a later change: resolve the round order,
 * turn each round into a RoundSummary and show them with the overall progress. A creator whose
 * tournament has no rounds also gets an overlay, from which a new round and its configuration lead
 * on to the onboarding. The add button runs the same coroutine as that overlay, without the
 * onboarding.
 */
#include <algorithm>

#include "Core/Hub.h"
#include "Core/TaskUtils.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Setup/Model/GameHelper.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/Creation/TournamentCreatedOverlay.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Tournaments/Screens/Landing/EventLandingPage.h"
#include "Lark/Tournaments/Screens/Landing/EventOnboarding.h"
#include "Lark/Tournaments/Screens/MultiroundViewLayer.h"
#include "Lark/Tournaments/Screens/Rounds/MultiroundRoundConfig.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using namespace GameSession;
using Game::EventRoundPtr;
using Game::GameEvent;
using Game::GameEventPtr;
using Shell::LoadingIndicator;
using Shell::Router;
using UserTournamentUtils::HasMannedTeam;
namespace GameTimeUtils = Game::GameTimeUtils;

namespace {

// Dereferences the round template unchecked, so callers must rule out a null one first.
// OnTournamentOpen and OnTournamentChanged do so before they get here.
bool IsTeamTournament(GameEvent const& game)
{
    return Game::GameFormatSettings::IsTeamGame(
        {game.RoundTemplate->PrimaryGame(), game.RoundTemplate->SecondaryGame()});
}

// A round without players asks for groupings at once in an individual tournament, but in a team
// tournament only when HasMannedTeam holds. Until then this is false, and StateOf goes on to its
// later checks.
bool ShouldShowCreateGroupings(GameEvent const& game, Game::EventRound const& round)
{
    return (!IsTeamTournament(game) || HasMannedTeam(game)) && game.GetPlayersByRoundId(round.Id()).empty();
}

// The first match wins, so the order of the checks matters. An ended round is Finished even if its
// creator never made groupings. A creator sees CreateGroupings without being in a group, but from
// there on a user without a group gets None, even while others are scoring.
RoundSummary::State StateOf(GameEventPtr const& game, EventRoundPtr const& round)
{
    using enum RoundSummary::State;
    int64_t const me = Shell::SignedInUserId();
    if (UserTournamentUtils::HasEnded(*game, *round))
        return Finished;
    if (game->IsCreator(me) && ShouldShowCreateGroupings(*game, *round))
        return CreateGroupings;
    if (!game->GetGroupByUserId(round->Id(), me))
        return None;
    if (GameScoringUtils::IsScoringStarted(game, round))
        return Scoring;
    return GameTimeUtils::IsRoundOpen(*game, round) ? Open : None;
}

EventLandingPage::Progress ProgressOf(GameEventPtr const& game)
{
    auto const& rounds = game->Rounds;
    auto const hasEnded = [&](EventRoundPtr const& round) { return UserTournamentUtils::HasEnded(*game, *round); };
    // The test for emptiness is needed because all_of is true for an empty range: a tournament
    // without rounds would count as finished.
    return {.IsFinished = !rounds.empty() && std::ranges::all_of(rounds, hasEnded),
        .IsLive = GameScoringUtils::IsScoringStarted(game),
        .IsOpen = GameTimeUtils::IsGameOpen(*game),
        .DaysLeft = GameTimeUtils::DaysUntil(*game)};
}

// The colour tag starts after the colon, so the translated term keeps the label's own colour and
// just the format title changes.
std::string FormatLine(std::string_view term, Game::GameFormatConfig const& format)
{
    return Texts::ScriptLocalization::Get(term) + ": <color=#373D40>"
        + Setup::GameHelper::GetFittedGameFormatTitle(format.Id, format.UseHandicaps, /*isRvb=*/false);
}

}

// The home of the current tournament: its formats, rounds, players and teams.
class MultiroundLandingPageView final : public MultiroundViewLayer, public IRefreshable {
public:
    static MemberTable const& Members();

    void Refresh() override { TaskUtils::Forget(EventScreens::RefreshGame("MultiroundLandingPageView::Refresh")); }

private:
    void OnTournamentOpen(Shell::ViewContext const& context, bool isPrevious, GameEventPtr const& game,
        EventRoundPtr const& round, Game::RoundGroupPtr const& group) override;
    void OnTournamentChanged(GameEventPtr const& game, EventRoundPtr const&, Game::RoundGroupPtr const&) override;
    void OnClose() override { _page->Close(); }

    std::vector<RoundSummary> Summarize(GameEventPtr const& game) const;
    void SetTeams(GameEvent const& game);
    Task<> TryAddRoundToEvent(std::function<void()> onConfigured);
    void ShowOnboarding();

    Task<> OnClick_AddRound() { return TryAddRoundToEvent({}); }
    void OnClick_ChangeGameFormat();
    void OnClick_EditBasicInfo() { Router::Next("/multiround/basicinfo/edit"); }
    void OnClick_EditDescription() { Router::Next("/multiround/description"); }
    void OnClick_OpenPlayerPool()
    {
        Router::Next("/multiround/playerpool/" + std::to_string(GameManager::Current()->Id()));
    }
    void OnClick_OpenTeamManagement() { Router::Next("/multiround/teammanagement"); }

    Handle<EventLandingPage> _page;
    Handle<Stage::Label> _date;
    Handle<Stage::Label> _primaryFormat;
    Handle<Stage::Label> _sideFormat;
    Handle<Stage::Node> _teamsElement;
    Handle<Stage::Label> _teamAmount;
    Handle<Stage::Node> _addTeamsButton;

    Stage::LatestLoad _adding{this};
};

void MultiroundLandingPageView::OnTournamentOpen(Shell::ViewContext const& context, bool, GameEventPtr const& game,
    EventRoundPtr const& round, Game::RoundGroupPtr const& group)
{
    auto const eventId = context.GetParamOrDefault("eventid");
    // The id in the route is optional. If given, it must equal the current game's id as text: "42"
    // fits game 42, "042" does not. A null template is refused here as well, since the code below
    // dereferences it.
    if (!game->RoundTemplate || (!eventId.empty() && eventId != std::to_string(game->Id()))) {
        Router::Default();
        return EventScreens::ShowAndReport(Error::InvalidGame(), "MultiroundLandingPageView::OnOpen");
    }
    Hub::Publish(OverlayRefreshMessage());
    // The page is opened before OnTournamentChanged calls Show on it, and OnClose closes it again.
    _page->Open(*game);
    OnTournamentChanged(game, round, group);
    // Asks for the creator and not for CanEdit, so support staff, who may edit too, don't get the
    // overlay.
    if (game->IsCreator(Shell::SignedInUserId()) && game->Rounds.empty()) {
        TournamentCreatedOverlay::Open("UI/Overlays/MultiroundTournamentCreatedOverlay",
            [this] { TaskUtils::Forget(TryAddRoundToEvent([this] { ShowOnboarding(); })); });
    }
    Services::Need<GameService>().Analytics.TrackUserTournament(game);
}

void MultiroundLandingPageView::OnTournamentChanged(
    GameEventPtr const& game, EventRoundPtr const&, Game::RoundGroupPtr const&)
{
    // A change may bring a game without a template. The page then keeps what it showed last.
    if (!game->RoundTemplate)
        return;
    // Comes before Summarize, which numbers the rounds by their position in the game's list.
    game->ResolveRoundOrder();
    _page->Show(game, CanEdit(), ProgressOf(game), Summarize(game));
    _date->SetText(Texts::Globalization::ToLocalizedDate(GameTimeUtils::GetAdjustedTimeForGame(*game), "d"));
    _primaryFormat->SetText(FormatLine("Primary", game->RoundTemplate->PrimaryConfig));
    _sideFormat->SetText(FormatLine("Side", game->RoundTemplate->SecondaryConfig));
    SetTeams(*game);
}

std::vector<RoundSummary> MultiroundLandingPageView::Summarize(GameEventPtr const& game) const
{
    // Editors and players are led to the round's status, everyone else to its leaderboards. This
    // is settled when the summaries are made, so a user who joins gets the other route with the
    // next change.
    bool const isParticipating = CanEdit() || game->HasPlayer(Shell::SignedInUserId());
    std::vector<RoundSummary> summaries;
    for (auto const& round : game->Rounds) {
        auto const course = game->GetCourseById(round->CourseId());
        // Captures the flag and the id by value, because the row keeps this callback long after
        // the loop has ended.
        auto const open = [isParticipating, id = round->Id()] {
            if (isParticipating)
                Router::Next("/multiround/roundstatus/" + std::to_string(id));
            else
                Services::Need<GameService>().Routing.RouteToLeaderboards(id);
        };
        // The order is read before the new entry is added: the first round gets 0 + 1 = 1, the
        // third 2 + 1 = 3. Format is not set here and so stays empty.
        summaries.push_back({.Order = std::ssize(summaries) + 1,
            .CourseAndClub = course ? EventScreens::CourseAndClub(course->Name, course->ClubName) : "",
            .StartTime = GameTimeUtils::GetAdjustedTimeForRound(*game, round),
            .Status = StateOf(game, round),
            .Open = open});
    }
    return summaries;
}

// The section appears for team tournaments, and within it either the amount or the add button. The
// choice rests on HasMannedTeam and not on the amount: with two teams but no manned one, the "2"
// stays hidden and the button shows.
void MultiroundLandingPageView::SetTeams(GameEvent const& game)
{
    bool const hasTeams = HasMannedTeam(game);
    _teamsElement->SetActive(IsTeamTournament(game));
    _teamAmount->SetText(std::to_string(game.GetTeams().size()));
    _teamAmount->GetNode()->SetActive(hasTeams);
    _addTeamsButton->SetActive(!hasTeams);
}

// The callback is taken by value because the coroutine may go on after its caller has returned,
// when a reference to a temporary would dangle. The add button passes an empty one.
Task<> MultiroundLandingPageView::TryAddRoundToEvent(std::function<void()> onConfigured)
{
    // Lives in the coroutine's frame, so the indicator spans the wait and ends on success and
    // failure alike.
    LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    auto const error = co_await _adding.Only(UserTournamentUtils::CreateRoundFromTemplate(GameManager::Current()));
    if (error)
        co_return EventScreens::ShowAndReport(error, "MultiroundLandingPageView::TryAddRoundToEvent");
    MultiroundRoundConfig::Open(RoundConfigPage::Date, {.IsNewRound = true, .OnClose = std::move(onConfigured)});
}

void MultiroundLandingPageView::ShowOnboarding()
{
    // The flag comes from the visibility that SetTeams gave the section. It is thus true for a
    // team tournament even before it has a team.
    MultiroundLandingOnboarding::TryShow(*GetNode(), /*hasTeams=*/_teamsElement->IsSelfActive());
}

// Editors go to the format overview. Others get the round configuration on its formats page,
// opened for the template and not for a certain round.
void MultiroundLandingPageView::OnClick_ChangeGameFormat()
{
    if (CanEdit())
        Router::Next("/multiround/gameformat/overview");
    else
        MultiroundRoundConfig::Open(RoundConfigPage::GameFormats, {.UseTemplate = true});
}

MemberTable const& MultiroundLandingPageView::Members()
{
    static auto const table = MemberTable::Of<MultiroundLandingPageView, MultiroundViewLayer>({
        Field<&MultiroundLandingPageView::_page>(),
        Field<&MultiroundLandingPageView::_date>(),
        Field<&MultiroundLandingPageView::_primaryFormat>(),
        Field<&MultiroundLandingPageView::_sideFormat>(),
        Field<&MultiroundLandingPageView::_teamsElement>(),
        Field<&MultiroundLandingPageView::_teamAmount>(),
        Field<&MultiroundLandingPageView::_addTeamsButton>(),
        Handler<&MultiroundLandingPageView::OnClick_AddRound>(),
        Handler<&MultiroundLandingPageView::OnClick_ChangeGameFormat>(),
        Handler<&MultiroundLandingPageView::OnClick_EditBasicInfo>(),
        Handler<&MultiroundLandingPageView::OnClick_EditDescription>(),
        Handler<&MultiroundLandingPageView::OnClick_OpenPlayerPool>(),
        Handler<&MultiroundLandingPageView::OnClick_OpenTeamManagement>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<MultiroundLandingPageView>("MultiroundLandingPageView");

}
