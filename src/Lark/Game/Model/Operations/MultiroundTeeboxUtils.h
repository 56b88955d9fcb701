#pragma once

#include <cstdint>
#include <vector>

#include "Lark/Game/Model/Player.h"

// Remembers the tees of players who are removed from a group, to restore them when they join another. Screens that move
// players around clear it first.
namespace Lark::Game::MultiroundTeeboxUtils {

void UpdateTeeboxData(int64_t userId, int64_t teeboxId);
// Of those of the team who stand in the group.
void UpdateTeamTeeboxData(
    int64_t teamId, std::vector<PlayerRef> const& groupPlayers, std::vector<PlayerPtr> const& teamPlayers);
int64_t GetTeeboxId(int64_t playerId, int64_t teamId); // Team 0: moved alone. 0 when nothing is remembered.
void Clear();
void ResetAll(); // Before anything else is loaded.

}
