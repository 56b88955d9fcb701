#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <tuple>
#include <utility>
#include <vector>

#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Setup {

// What the players of a round have in it, on its boards and in their histories.
class RoundRecord {
public:
    RoundRecord(Game::GameEvent const& game, Game::EventRound const& round);

    struct Losses {
        std::vector<int64_t> Places; // Players who leave the round without having played.
        std::vector<int64_t> Rounds; // Players who have no score any more. So the round leaves their history.
        std::set<int> Holes; // On which somebody else loses a score.
        std::set<std::pair<Game::ContestType, int>> Contests; // In which somebody loses a result, and their holes.
        std::vector<int64_t> Winners; // Those who were named as such, for matches that aren't played any more.

        bool IsEmpty() const;
    };
    Losses FindLosses(RoundRecord const& later) const;

private:
    using Sides = std::set<std::set<int64_t>>; // The players of a match.

    // Of the match for which somebody, or a team, was named as its winner.
    static Sides GetSides(Game::GameEvent const& game, Game::EventRound const& round, int64_t id);

    std::map<int64_t, std::set<int>> _holes; // With a score, by player.
    std::set<std::tuple<Game::ContestType, int, int64_t>> _contests; // With their holes, and who has a result.
    std::map<int64_t, Sides> _winners;
};

// It may change only what it is given, as it is tried on a copy of the game first.
using RoundEdit = std::function<void(Game::GameEvent&, Game::EventRoundPtr const&)>;

// What the players of the round would lose by the edit. The game stays as it is.
RoundRecord::Losses FindLosses(Game::GameEvent& game, int64_t roundId, RoundEdit const& edit);

}
