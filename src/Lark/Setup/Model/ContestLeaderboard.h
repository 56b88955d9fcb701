#pragma once

#include <cstdint>
#include <map>
#include <utility>
#include <vector>

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Setup/Model/ContestResults.h"

namespace Lark::Setup {

// The standings of a round's contests, as they were when it was made. It leaves out withdrawn results, and those that
// were entered for a contest of another kind, or while it was measured and isn't any more.
class ContestLeaderboard {
public:
    using Holes = std::map<int, ContestResults>;

    ContestLeaderboard(Game::GameEvent const& game, Game::EventRound const& round); // Of who is in the round.
    ContestLeaderboard(Game::ContestConfig config, ContestResults const& results, int64_t roundId);

    Game::ContestConfig const& Config() const { return _config; } // With its holes sorted.

    // Closest to the pin, straightest drive and longest drive, each with all of its holes.
    std::vector<std::pair<Game::ContestType, Holes>> Get() const;
    // The leader first, with positions: "1.", "T2.". Empty if nobody has a result.
    ContestResults GetByHole(int hole) const;

private:
    Game::ContestConfig _config;
    int64_t _roundId;
    ContestResults _results;
};

}
