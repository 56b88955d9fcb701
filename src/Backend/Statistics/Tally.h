#pragma once

#include <span>

#include "Backend/Games/PlayedRounds.h"
#include "Backend/Json.h"

// Adds up rounds, or one hole of them, to a record of statistics.
namespace Lark::Backend::Tally {

using Rounds = std::span<PlayedRound const>;

// Scores of whole rounds count when every hole has a result. Nine holes count only where no whole round has eighteen, and
// short courses only where there are no others.
JsonObject OfRounds(Rounds rounds);
// Of one round alone, or none: what was entered there.
JsonObject OfRound(Rounds round);
// Those whose scores count: of 18 holes if the golfer has finished such a round, else 9. A short course comes last. Before
// the first whole round it is the length of those begun.
struct ScoredKind {
    int HoleCount = 0;
    bool IsOnShortCourse = false;
};
ScoredKind FindScoredKind(Rounds rounds);
// Each time that the hole was played counts as a round.
JsonObject OfHole(Rounds rounds, int holeNumber);

}
