#pragma once

#include "Core/Task.h"
#include "Lark/Game/Model/Formats/GameFormatConfig.h"

namespace Lark::Tournaments {

// Gives the current tournament's rounds the format. If that costs their groups or scores the user is asked first. False
// if it keeps its own.
Task<bool> ChangeTemplateFormat(bool isPrimary, Game::GameFormatConfig config);

}
