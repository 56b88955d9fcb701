#pragma once

#include <cstdint>
#include <vector>

#include "Lark/Game/Model/Contest.h"

namespace Lark::Setup {

// At most one for each round, hole and player.
using ContestResults = std::vector<Game::ContestResult>;

namespace ContestResultExtensions {

bool HasSameValues(Game::ContestResult const& left, Game::ContestResult const& right); // Ignores IsDirty and Position.

// Puts the result in place of the one with the same round, player and hole. It becomes unsent, unless it is merged from
// the server. False: the same was there.
bool AddOrIgnoreDuplicate(ContestResults& results, Game::ContestResult newResult, bool isMerge);

// Marks the result with the same round, player and hole as withdrawn and unsent. False if there is none.
bool RemoveResult(ContestResults& results, Game::ContestResult const& resultToRemove);

// Both include withdrawn results. GetResult gives an invalid one if there is none.
ContestResults GetResults(ContestResults const& results, int64_t roundId, int holeNumber);
Game::ContestResult GetResult(ContestResults const& results, int64_t roundId, int64_t playerId, int holeNumber);

ContestResults GetDirty(ContestResults const& results);

// Takes over the server's results after `dirtyHoles` were sent. A result that has changed here since, or has not been
// sent at all, stays and remains unsent. Withdrawn results go once the server knows. Returns whether any values changed.
bool Merge(ContestResults& results, ContestResults const& newResults, ContestResults const& dirtyHoles);

}

}
