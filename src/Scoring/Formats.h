#pragma once

#include "Scoring/Board.h"

namespace Lark::Scoring {

// Scores one of the two formats of a round: 0 = primary, 1 = side game. A round without that format has an empty board.
// The board refers to the game.
Board ScoreRound(Game const& game, size_t slot);

// Whether players need partners in a format. Singles, where they need an opponent, don't count.
bool IsForTeams(int formatId);

}
