#pragma once

#include <vector>

#include "Backend/Games/Games.h"

namespace Lark::Backend {

// A game of one round that the server makes itself, ready to be played: the golfers in one group and, as in
// all formats for individuals, one team, from the usual tees. The first of them is its creator. It isn't stored yet.
Game MakeGame(Database& database, std::vector<int64_t> const& userIds, int64_t courseId, int64_t start,
    int primaryFormat, int sideFormat);

}
