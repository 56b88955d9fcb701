#pragma once

#include <cstddef>
#include <cstdint>
#include <map>

#include "Lark/Game/Model/GameEvent.h"

// Who sits where after two phones have changed the groups of a game at once. They may have given away one place, or one of
// them may have removed the group or the team into which the other has put somebody. The server can't settle it: it knows
// neither how many a format takes nor how its teams are formed.
namespace Lark::Game::Seating {

// The number of players in each one's group.
using GroupSizes = std::map<int64_t, std::ptrdiff_t>;
GroupSizes CountPlayersInGroups(GameEvent const& game);

enum class Reason {
    None,
    HasNoPlace, // Or no team any more.
    IsOneTooMany, // Somebody else came first, to the team or to the group.
    IsApart, // Two golfers have each begun the last team of a group, or two pairs are one team in a new format.
    IsTorn, // The partner has been placed in another group.
};
// Whoever makes the groups smaller leaves the larger ones as they are, so a group that hasn't grown since `former`
// keeps its players.
Reason WhyToMove(GameEvent const& game, EventRound const& round, Player const& player, GroupSizes const& former);

// Whoever has to move gets the next free place, if need be in a new group. Returns whether anything has changed.
bool SeatPlayers(GameEvent& game, GroupSizes const& former);

}
