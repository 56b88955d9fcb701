#pragma once

#include "Backend/World.h"

namespace Lark::Backend {

struct Place {
    double Latitude = 0;
    double Longitude = 0;
};

Json ToGeolocation(Place const& place);

// A place some metres to the east and to the north.
Place Move(Place const& from, double east, double north);

// Invents the holes and tees of a course that begins and ends at the club house. Courses of one club lie around it, each
// in its own direction. Tee ids count up from `firstTeeId`.
JsonObject MakeScorecard(World& world, int holeCount, JsonArray const& teeNames, Place const& clubHouse,
    double direction, int64_t firstTeeId);

}
