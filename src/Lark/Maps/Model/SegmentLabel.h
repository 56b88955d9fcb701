#pragma once

#include "Stage/Geometry.h"

namespace Lark::Maps {

// Where the length of a line is written: at its middle, or, on a map that is zoomed in so far that the middle has left
// the screen, slid along the line into view.
Stage::Vec2 LabelPosition(Stage::Vec2 from, Stage::Vec2 to, Stage::Rect const& screen, float zoom);

}
