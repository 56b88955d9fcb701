#pragma once

#include "Scoring/Contest.h"

namespace Lark::Scoring {

// The playing handicap of somebody with this handicap on this tee, in one of the round's formats.
int GetPlayingHandicap(Game const& game, FormatSettings const& settings, int handicap, int teeboxId, bool isFemale);

// Puts a ball with its playing handicap into the results for everybody who plays one.
void MakeBalls(Contest& contest);

// Spreads strokes over the holes by the stroke index that holds for the player or the team.
void GiveStrokes(Contest const& contest, Ball& ball, int strokes);

}
