#pragma once

#include "Core/Task.h"
#include "Lark/Game/Model/Formats/GameFormatConfig.h"

namespace Lark::Tournaments {

// Gives the current tournament's rounds the format. If that costs their groups or scores the user is asked. False if they
// decline, or if a round that is played needs the former one.
Task<bool> ChangeTemplateFormat(bool isPrimary, Game::GameFormatConfig config);

}
