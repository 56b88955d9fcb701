#pragma once

#include <cmath>
#include <numbers>

// Geometry for distances of some kilometres, over which the earth is flat enough.
namespace Lark::Backend {

inline constexpr double MetresPerDegree = 111320;

struct Place {
    double Latitude = 0;
    double Longitude = 0;

    double MetresPerLongitude() const { return MetresPerDegree * std::cos(Latitude * std::numbers::pi / 180); }
};

// A place some metres to the east and to the north.
inline Place Move(Place const& from, double east, double north)
{
    return {from.Latitude + north / MetresPerDegree, from.Longitude + east / from.MetresPerLongitude()};
}

// In metres.
inline double Distance(Place const& from, Place const& to)
{
    return std::hypot(
        (to.Longitude - from.Longitude) * from.MetresPerLongitude(), (to.Latitude - from.Latitude) * MetresPerDegree);
}

}
