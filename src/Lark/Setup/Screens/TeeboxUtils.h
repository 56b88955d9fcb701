#pragma once

#include <cstdint>
#include <functional>

#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Setup::TeeboxUtils {

// Lets the user pick the player's tee, and stores it in the group. A tee that isn't valid for the player's handicap
// round is refused, and the picker opens again. `includePlayerHandicap` copies the player's handicap into the group, too.
// The picker starts at `indexOverride`, or at the current tee for -1.
void SelectTeebox(Game::GameEventPtr const& game, int64_t roundId, Game::RoundGroupPtr const& group,
    Game::PlayerPtr const& player, bool includePlayerHandicap, std::function<void()> const& onTeeboxSelected,
    int indexOverride = -1);

// Lets the user pick the current round's default tee for a gender. In a game that is configured, the players of that
// gender move to it after a question; declining that changes nothing, and `onChanged` isn't called.
void SelectDefaultTeebox(Gender gender, std::function<void(Courses::Teebox const&)> onChanged = {});

}
