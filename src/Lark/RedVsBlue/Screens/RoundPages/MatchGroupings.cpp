/*
 * Decides what a round's groupings button gets: just the route while no player has a side,
 * otherwise the route with the number of players not yet assigned in that round.
 */
#include "Lark/RedVsBlue/Screens/RoundPages/MatchGroupings.h"

#include <algorithm>

#include "Lark/RedVsBlue/Services/RvBUtils.h"

namespace Lark::RedVsBlue {

Tournaments::RoundGroupings GetMatchGroupings(Game::GameEventPtr const& game, Game::EventRoundPtr const& round)
{
    char const* const route = "/rvb/groupmanagement";
    auto const hasSide = [](Game::PlayerPtr const& player) { return player->SuperTeam.Id != 0; };
    if (!std::ranges::any_of(game->GetPlayers(), hasSide))
        return {route};
    return Tournaments::RoundGroupings::OfPlayers(route, RvBUtils::GetUnassignedPlayerCount(game, round));
}

}
