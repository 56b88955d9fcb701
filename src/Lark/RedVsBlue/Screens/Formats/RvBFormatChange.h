#pragma once

#include "Core/Task.h"
#include "Lark/Game/Model/Formats/GameFormatConfig.h"

namespace Lark::RedVsBlue {

// Gives the current round the format. If that costs its matches or scores the user is asked; false if they decline.
Task<bool> TrySetFormat(bool isPrimary, Game::GameFormatConfig config);

}
