/*
 * Converts between degrees, the Web Mercator square and tiles, and measures distances on a round
 * earth. Positions enter the square through Mercator::Of and leave it through Position; boxes and
 * tiles need only plain arithmetic there.
 */
#include "Lark/Maps/Model/Mercator.h"

#include <algorithm>
#include <numbers>

namespace Lark::Maps {

namespace {

constexpr double Pi = std::numbers::pi;
constexpr double Radian = Pi / 180;
constexpr double EarthRadius = 6'371'000;
constexpr double MaxLatitude = 85.0511; // Where the square ends.

}

Stage::Vec2 Midpoint(Stage::Vec2 a, Stage::Vec2 b)
{
    // The remainder lies within -180 to 180: from 170 to -170 it is 20, not -340, so the middle is
    // at 180.
    auto const east = std::remainder(b.X - a.X, 360.f);
    return {std::remainder(a.X + east / 2, 360.f), (a.Y + b.Y) / 2};
}

double MapDistance(Stage::Vec2 from, Stage::Vec2 to)
{
    double const halfAngle = std::abs(std::sin((double(from.X) - to.X) * Radian / 2));
    // For two ends on the same parallel, the haversine formula shrinks to this angle.
    auto const alongParallel = [&](double latitude) { return 2 * std::asin(std::cos(latitude * Radian) * halfAngle); };
    double const east = (alongParallel(from.Y) + alongParallel(to.Y)) / 2;
    return EarthRadius * std::hypot(east, (double(from.Y) - to.Y) * Radian);
}

float WholeMetres(Stage::Vec2 from, Stage::Vec2 to) { return float(std::nearbyint(MapDistance(from, to))); }

Mercator Mercator::Of(Stage::Vec2 position)
{
    // At a pole atanh would be infinite; the clamp keeps Y within 0 to 1.
    double const latitude = std::clamp<double>(position.Y, -MaxLatitude, MaxLatitude);
    return {(position.X + 180.0) / 360, 0.5 - std::atanh(std::sin(latitude * Radian)) / (2 * Pi)};
}

Stage::Vec2 Mercator::Position() const
{
    return {float((X - std::floor(X)) * 360 - 180), float(std::atan(std::sinh((0.5 - Y) * 2 * Pi)) / Radian)};
}

void MercatorBox::Include(Mercator const& point)
{
    Min = {std::min(Min.X, point.X), std::min(Min.Y, point.Y)};
    Max = {std::max(Max.X, point.X), std::max(Max.Y, point.Y)};
}

MercatorBox MercatorBox::Widened(double margin) const
{
    return {{Min.X - margin, Min.Y - margin}, {Max.X + margin, Max.Y + margin}};
}

bool MercatorBox::Overlaps(MercatorBox const& other) const
{
    // Shifts the other box by the fewest whole worlds that bring its right edge to Min.X or
    // beyond. For 0.9 to 1.1 against 0 to 0.05 that is 1, and 1 <= 1.1, so they overlap.
    return other.Min.Y <= Max.Y && Min.Y <= other.Max.Y && other.Min.X + std::ceil(Min.X - other.Max.X) <= Max.X;
}

TileId TileId::At(Mercator const& point, int zoom)
{
    int const count = 1 << zoom;
    // A Y of exactly 1 would give a row past the last. X stays unwrapped, for Wrapped to bring
    // into range.
    return {zoom, int(std::floor(point.X * count)), std::clamp(int(std::floor(point.Y * count)), 0, count - 1)};
}

MercatorBox TileId::Box() const
{
    double const size = 1.0 / (1 << Zoom);
    return {{X * size, Y * size}, {(X + 1) * size, (Y + 1) * size}};
}

}
