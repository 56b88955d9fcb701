#pragma once

#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Game {

// Whether the round's course has no whole back nine. False while its holes aren't known.
bool HasOnlyNineHoles(GameEvent const& game, EventRound const& round);

}
