#pragma once

#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Game {

// Whether all nine holes from this one on can be played. A club may have closed one.
bool HasNine(Courses::GameCourse const& course, int firstHole);

// Whether the round's course has no whole back nine. False while its holes aren't known.
bool HasOnlyNineHoles(GameEvent const& game, EventRound const& round);

}
