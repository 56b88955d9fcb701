#pragma once

#include "Backend/Courses/Place.h"
#include "Backend/World.h"

namespace Lark::Backend {

// No hole lies farther from its club house, in metres.
inline constexpr double GroundsRadius = 1500;

Json ToGeolocation(Place const& place);

// Invents the holes and tees of a course that begins and ends at the club house. It lies in the given direction from it,
// so a second course fits in the opposite one. Tee ids count up from `firstTeeId`.
JsonObject MakeScorecard(World& world, int holeCount, JsonArray const& teeNames, Place const& clubHouse,
    double direction, int64_t firstTeeId);

}
