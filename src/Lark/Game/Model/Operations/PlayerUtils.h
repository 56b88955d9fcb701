#pragma once

#include <cstdint>

namespace Lark::Game {

class EventRound;
class GameEvent;

namespace PlayerUtils {

// Whether scores may be entered for a player, or for a team by its id. They need a team, a place in a group of the round,
// and no status that keeps them out.
bool IsEligibleForScoring(GameEvent const& game, EventRound const* round, int64_t playerId);

}

}
