#include "Lark/Tournaments/Screens/RoundPages/RoundGroupingsButton.h"

#include <algorithm>

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/RedVsBlue/Services/RvBUtils.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using Texts::ScriptLocalization::Get;

void RoundGroupingsButton::Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round)
{
    if (game->GetGameEventType() == Game::GameEventType::RedsVsBlue) {
        _route = "/rvb/groupmanagement";
        auto const hasSide = [](Game::PlayerPtr const& player) { return player->SuperTeam.Id != 0; };
        if (std::ranges::any_of(game->GetPlayers(), hasSide))
            SetUnassignedPlayers(RedVsBlue::RvBUtils::GetUnassignedPlayerCount(game, round));
        else
            SetLine("", /*isDone=*/false);
    } else if (Game::GameFormatSettings::IsTeamGame({round->PrimaryGame(), round->SecondaryGame()})) {
        _route = "/multiround/groupmanagement/teams";
        SetUnassignedTeams(*game, *round);
    } else {
        _route = "/multiround/groupmanagement/individual";
        SetUnassignedPlayers(int(game->GetUnassignedPlayersByRoundId(round->Id()).size()));
    }
}

void RoundGroupingsButton::SetUnassignedTeams(Game::GameEvent const& game, Game::EventRound const& round)
{
    int const count = int(game.GetTeamsWithoutGroups(round.Id()).size());
    if (!UserTournamentUtils::HasMannedTeam(game))
        SetLine(Get("NoPlayersAssignedToTeams"), /*isDone=*/false);
    else if (count > 0)
        SetLine(Get("UnassignedTeamsCount", "{0} unassigned teams", count), /*isDone=*/false);
    else
        SetLine(Get("AllTeamsAssigned"), /*isDone=*/true);
}

void RoundGroupingsButton::SetUnassignedPlayers(int count)
{
    if (count > 0)
        SetLine(Get("UnassignedPlayersCount", "{0} unassigned players", count), /*isDone=*/false);
    else
        SetLine(Get("AllPlayersAssigned"), /*isDone=*/true);
}

void RoundGroupingsButton::SetLine(std::string const& text, bool isDone)
{
    _assignedPlayersText->GetNode()->SetActive(!text.empty());
    _assignedPlayersText->SetText(text);
    _assignedPlayersText->SetColor(Shell::ColorManager::GetColor(isDone ? "CVGREEN" : "LEADERBOARD_RED"));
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
