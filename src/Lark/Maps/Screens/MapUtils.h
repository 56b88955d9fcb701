#pragma once

#include <string>

#include "Lark/Maps/Model/Mercator.h"

namespace Lark::Shell {

class UserUnits;

}

namespace Lark::Stage {

class Node;

}

// The small formulas that the maps of a hole share.
namespace Lark::Maps::MapUtils {

float GetBearing(Stage::Vec2 from, Stage::Vec2 to); // The camera's heading at which the way leads straight up.
float GetCameraRotation(Stage::Vec2 from, Stage::Vec2 to); // The one at which it runs along the screen's diagonal.
float GetScaleMultiplier(float latitude); // 1 at 60 degrees, 2 at the equator.
int GetZoomOffsetForHole(Stage::Vec2 start, Stage::Vec2 end, bool closer); // From 2 for a short hole to -2.

Shell::UserUnits const& Units(); // Of the signed-in golfer.
std::string DistanceText(double metres); // Without the unit, up to 3 km.
std::string UnitText(double metres); // What is missing there: "m", or nothing for more than that.
std::string DistanceWithUnit(double metres); // "148 m"
std::string GpsToggleText(bool isOn);

// Turns and stretches a node whose pivot is on its left edge. The points are in the space of its parent.
void StretchLine(Stage::Node& line, Stage::Vec2 from, Stage::Vec2 to);

}
