#pragma once

#include "Lark/Game/Model/GameEvent.h"

namespace Lark::GameSession::GameTestUtils {

// For developers: a new game of the signed-in user, today at noon at their home club, in stroke play and Stableford.
Game::GameEventPtr GetGame();

}
