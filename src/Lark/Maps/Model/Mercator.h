#pragma once

#include <cmath>
#include <compare>

#include "Stage/Geometry.h"

// Positions are a Vec2 of longitude and latitude, in degrees. (0, 0) stands for a missing one.
namespace Lark::Maps {

inline bool IsKnown(Stage::Vec2 position) { return position.Length() >= 1e-5f; }
Stage::Vec2 Midpoint(Stage::Vec2 a, Stage::Vec2 b); // On the shorter way around the world.

// In metres. The extent from east to west is the mean of that on both parallels, which is exact enough on a course.
double MapDistance(Stage::Vec2 from, Stage::Vec2 to);
float WholeMetres(Stage::Vec2 from, Stage::Vec2 to); // Halves go to the even neighbour.

// A point of the Web Mercator square: X runs from 0 to 1 eastwards from the 180th meridian, Y from north to south.
struct Mercator {
    double X = 0.5;
    double Y = 0.5;

    static Mercator Of(Stage::Vec2 position);
    Stage::Vec2 Position() const;

    // The world repeats sideways. This is the copy of the point that lies nearest to the other one.
    Mercator Near(Mercator const& other) const { return {X - std::round(X - other.X), Y}; }

    friend bool operator==(Mercator const&, Mercator const&) = default;
};

// Its X may lie outside 0 to 1, where it reaches across the 180th meridian.
struct MercatorBox {
    Mercator Min;
    Mercator Max;

    static MercatorBox Around(Mercator const& point) { return {point, point}; }
    void Include(Mercator const& point);
    Mercator Center() const { return {(Min.X + Max.X) / 2, (Min.Y + Max.Y) / 2}; }
    MercatorBox Widened(double margin) const;
    bool Overlaps(MercatorBox const& other) const; // In any copy of the world.
};

// A picture of 256 x 256 pixels, one of 2^Zoom x 2^Zoom that cover the world.
struct TileId {
    static constexpr int Size = 256;
    static constexpr int MaxZoom = 20;

    int Zoom = 0;
    int X = 0;
    int Y = 0;

    static TileId At(Mercator const& point, int zoom);
    TileId Ancestor(int levels) const { return {Zoom - levels, X >> levels, Y >> levels}; }
    TileId Wrapped() const { return {Zoom, X & ((1 << Zoom) - 1), Y}; }
    MercatorBox Box() const;

    friend auto operator<=>(TileId const&, TileId const&) = default;
};

}
