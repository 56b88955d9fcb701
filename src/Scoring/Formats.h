#pragma once

#include "Scoring/Board.h"

namespace Lark::Scoring {

// Scores one of the two formats of a round: 0 = primary, 1 = side game. A round without that format has an empty board.
// The board refers to the game.
Board ScoreRound(Game const& game, size_t slot);

// The most players of a team: 1 where nobody needs partners. Singles, where they need an opponent, don't count as teams.
int TeamSizeOf(int formatId);

}
