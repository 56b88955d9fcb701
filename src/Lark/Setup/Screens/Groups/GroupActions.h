#pragma once

#include <cstdint>

#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Setup/Model/GroupLayout.h"

// What several screens do to the groups of the current round, with the questions that go with it.
namespace Lark::Setup::GroupActions {

Game::RoundGroupPtr Find(GroupLayout::GroupKey const& key); // Null when it is gone.

// For when the golfer has got another place. Does nothing without one.
void ScoreOwnGroup();

// An error if there is no free place. Null also if the golfer keeps what it would cost: a match may have a named winner.
Task<ErrorPtr> AddPlayer(GroupLayout::GroupKey key, Game::Player player);

// With its players. The last group of a round is only emptied.
Task<> RemoveGroup(GroupLayout::GroupKey key);

// From the game, unless they play for their handicap or in its competition. It asks about guests, and about
// everybody who has scores.
Task<> RemovePlayer(int64_t userId);

}
