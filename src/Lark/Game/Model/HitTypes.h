#pragma once

#include "Core/Record.h"

namespace Lark::Game {

// Where the tee shot ended.
enum class FairwayHitType { NotEntered = 0, Left = 1, Fairway = 2, Right = 3 };

// Whether the green was hit in regulation, or where it was missed.
enum class GreenHitType { NotEntered = 0, Left = 1, Right = 2, Short = 3, Long = 4, Hit = 5 };

// Why a hole of a match has 0 strokes although nobody played it: the match was decided before, or the sides have shared
// it.
enum class UnplayedHole { No = 0, Decided = 1, Shared = 2 };

EnumNames const& NamesOf(FairwayHitType);
EnumNames const& NamesOf(GreenHitType);
EnumNames const& NamesOf(UnplayedHole);

}
