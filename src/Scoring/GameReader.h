#pragma once

#include <string>

#include "Scoring/Game.h"

namespace Lark::Scoring {

// Reads the document of a game. `error` says in a sentence what is wrong with it, and is empty when nothing is;
// `game` is of no use otherwise.
void ReadGame(char const* text, int activeRoundId, int activeGroupId, Game& game, std::string& error);

}
