/*
 * Sums up how far a round's groups are filled as a route, a text and a done flag, and shows that
 * on a button. OfTournament counts players or teams, depending on the round's games, and OfPlayers
 * words the count of players. The button keeps the route for its tap, so Setup has to come first.
 */
#include "Lark/Tournaments/Screens/RoundPages/RoundGroupingsButton.h"

#include <utility>

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using Texts::ScriptLocalization::Get;

RoundGroupings RoundGroupings::OfPlayers(std::string route, int unassignedCount)
{
    if (unassignedCount == 0)
        return {std::move(route), Get("AllPlayersAssigned"), /*IsDone=*/true};
    // Three players left give "3 unassigned players" in the wording passed here.
    return {std::move(route), Get("UnassignedPlayersCount", "{0} unassigned players", unassignedCount)};
}

RoundGroupings RoundGroupings::OfTournament(Game::GameEvent const& game, Game::EventRound const& round)
{
    // Both games of the round go into the test, and a round that isn't a team game is counted by
    // player.
    if (!Game::GameFormatSettings::IsTeamGame({round.PrimaryGame(), round.SecondaryGame()}))
        return OfPlayers(
            "/multiround/groupmanagement/individual", int(game.GetUnassignedPlayersByRoundId(round.Id()).size()));
    char const* const route = "/multiround/groupmanagement/teams";
    // Tested before the count, so that a tournament whose teams are all empty gets this text and
    // is never shown as done.
    if (!UserTournamentUtils::HasMannedTeam(game))
        return {route, Get("NoPlayersAssignedToTeams")};
    int const count = int(game.GetTeamsWithoutGroups(round.Id()).size());
    if (count == 0)
        return {route, Get("AllTeamsAssigned"), /*IsDone=*/true};
    return {route, Get("UnassignedTeamsCount", "{0} unassigned teams", count)};
}

void RoundGroupingsButton::Setup(RoundGroupings const& groupings)
{
    _route = groupings.Route;
    // An empty text hides the label, though the button can still be tapped.
    _assignedPlayersText->GetNode()->SetActive(!groupings.Text.empty());
    _assignedPlayersText->SetText(groupings.Text);
    _assignedPlayersText->SetColor(Shell::ColorManager::GetColor(groupings.IsDone ? "CVGREEN" : "LEADERBOARD_RED"));
}

void RoundGroupingsButton::OnClick_Open() { Shell::Router::Next(_route); }

MemberTable const& RoundGroupingsButton::Members()
{
    static auto const table = MemberTable::Of<RoundGroupingsButton>({
        Field<&RoundGroupingsButton::_assignedPlayersText>(),
        Handler<&RoundGroupingsButton::OnClick_Open>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RoundGroupingsButton>("RoundGroupingsButton");

}
