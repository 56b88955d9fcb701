#pragma once

#include "Core/Task.h"
#include "Lark/Game/Model/Formats/GameFormatConfig.h"

namespace Lark::Setup {

// Published on the hub when the formats of the round that is being set up have changed.
struct GameFormatChangedMessage {};

// Gives the current round the format. If that costs players or teams' scores the user is asked; false if they decline.
Task<bool> ChangeFormat(bool isPrimary, Game::GameFormatConfig config);

}
