#pragma once

#include "Core/Record.h"

namespace Lark::GameSession {

// How a text names a game: by its id, by the id of one of its rounds, or by its join or view code.
enum class GameIdType { Event = 0, Round = 1, Code = 2 };

EnumNames const& NamesOf(GameIdType);

}
