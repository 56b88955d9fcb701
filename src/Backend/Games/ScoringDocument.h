#pragma once

#include <string>

#include "Backend/Games/Games.h"

namespace Lark::Backend {

// What the scoring engine reads: a round of the game with its course and the game's "PlayedHoles".
std::string WriteScoringDocument(
    Game const& game, Json const& round, JsonObject const& course, JsonArray const& scores);

}
