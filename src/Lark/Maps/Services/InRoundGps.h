#pragma once

#include <optional>

#include "Lark/Courses/Model/Course.h"
#include "Stage/Geometry.h"

// The golfer's position for the distances of a round.
namespace Lark::Maps::InRoundGps {

// The golfer's choice, which the strip of score entry, the map and shot measuring share.
bool IsEnabled();
void SetEnabled(bool isEnabled);

std::optional<Stage::Vec2> Fix(); // Nullopt while it is switched off or unknown.
std::optional<Stage::Vec2> FixNear(Courses::CourseHole const& hole); // Only within a kilometre of the tee.

Courses::CourseHole CurrentHole(); // Of the current game; all 0 when there is none.

}
