#pragma once

#include "Scoring/Contest.h"

namespace Lark::Scoring {

// Whoever has the lowest playing handicap of a match plays off scratch, and the others receive the difference.
void GiveMatchStrokes(Contest& contest);

}
