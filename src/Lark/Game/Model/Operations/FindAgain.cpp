/*
 * Looks a player up by user id and, if that fails for a negative id, by full name among the
 * temporary players, where two namesakes give null rather than a guess.
 */
#include "Lark/Game/Model/Operations/FindAgain.h"

#include <algorithm>

namespace Lark::Game {

PlayerPtr FindAgain(EventBase const& event, Player const& player)
{
    auto const players = event.GetPlayers();
    if (auto const found = std::ranges::find(players, player.UserId, &Player::UserId); found != players.end())
        return *found;
    auto const isNamesake = [&](PlayerPtr const& other) {
        return other->IsTemporary && other->FullName() == player.FullName();
    };
    bool const isCertain = player.UserId < 0 && std::ranges::count_if(players, isNamesake) == 1;
    return isCertain ? *std::ranges::find_if(players, isNamesake) : nullptr;
}

}
