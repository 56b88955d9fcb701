#pragma once

#include <cstdint>
#include <vector>

#include "Scoring/Game.h"
#include "Scoring/MatchEnd.h"

namespace Lark::Scoring {

// One score as a document names it.
struct PlayedHole {
    int64_t Strokes = 0;
    int64_t Round = 0;
    int64_t Number = 0; // Of a hole, or MatchEndHole.
    int64_t Player = 0; // Of a player or a team.
    bool IsErased = false;
    bool IsUnplayed = false; // Although it has a score.

    bool IsValid() const;
};

// Reads the inside of the element with the scores when it is written exactly as the application does it, and returns
// where its end tag begins. Null for anything else, which is not wrong yet, but needs somebody who knows XML.
char const* ScanPlayedHoles(char const* text, std::vector<PlayedHole>& playedHoles);

// Puts the scores of a round where they belong, in place of those that are there. What other groups than the active one
// did on their last holes stays secret; taking it out here keeps it out of every result.
void SetScores(Game& game, std::vector<PlayedHole> const& playedHoles, int roundId, int activeGroupId);

}
