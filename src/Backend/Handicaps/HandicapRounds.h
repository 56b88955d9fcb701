#pragma once

#include "Backend/Games/Games.h"

namespace Lark::Backend {

// After scores were stored: a handicap round that was switched on is under way from its golfer's first score.
void MarkHandicapRounds(Database& database, Game& game);

}
