#pragma once

#include <string>

#include "Lark/Game/Model/GameEvent.h"

namespace Lark::GameSession::GameSharingUtils {

struct GameCodes {
    std::string GameCode; // To join.
    std::string ViewCode; // To watch.
};

// For a Red-vs-Blue round, those of its event if that is loaded. Empty without a game.
GameCodes GetGameCodes(Game::GameEventPtr const& game);

}
