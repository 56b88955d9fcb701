#pragma once

#include <optional>

#include "Lark/Courses/Model/Course.h"
#include "Stage/Geometry.h"

// The golfer's position for the distances of a round.
namespace Lark::Maps::InRoundGps {

// The golfer's choice, which the strip of score entry, the map and shot measuring share.
bool IsEnabled();
void SetEnabled(bool isEnabled);

// Nullopt while it is switched off, unknown, known only roughly, or further than a kilometre from the tee, or from the
// green of a hole without one: distances then start there.
std::optional<Stage::Vec2> FixNear(Courses::CourseHole const& hole);

Courses::CourseHole CurrentHole(); // Of the current game; all 0 when there is none.

}
