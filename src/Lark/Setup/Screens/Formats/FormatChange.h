#pragma once

#include "Core/Task.h"
#include "Lark/Setup/Model/GameFormatConfig.h"

namespace Lark::Setup {

// Gives the current round the format. If that costs players or teams' scores the user is asked; false if they decline.
Task<bool> ChangeFormat(bool isPrimary, GameFormatConfig config);

}
