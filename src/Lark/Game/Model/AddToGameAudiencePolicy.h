#pragma once

#include "Core/Record.h"

namespace Lark::Game {

// Who may add a user to a game.
enum class AddToGameAudiencePolicy { everyone = 0, friends = 1 };

EnumNames const& NamesOf(AddToGameAudiencePolicy);

}
