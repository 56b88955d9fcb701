#pragma once

#include <cmath>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include <cairo/cairo.h>

#include "Backend/Courses/Place.h"

namespace Lark::Backend {

// In the Web Mercator square from 0 to 1, or in the pixels of a tile. Y grows southwards.
struct MapPoint {
    double X = 0;
    double Y = 0;

    static MapPoint Of(Place const& place);
};

struct MapBox {
    MapPoint Min{1e9, 1e9};
    MapPoint Max{-1e9, -1e9};

    void Include(MapPoint const& point);
    MapBox Widened(double margin) const { return {{Min.X - margin, Min.Y - margin}, {Max.X + margin, Max.Y + margin}}; }
    bool Overlaps(MapBox const& other) const
    {
        return other.Min.X <= Max.X && Min.X <= other.Max.X && other.Min.Y <= Max.Y && Min.Y <= other.Max.Y;
    }
    bool Contains(MapPoint const& point) const { return Overlaps({point, point}); }
};

// Numbers from 0 to 1 that depend only on the place in a grid, so that neighbouring tiles draw the same things.
class Dice {
public:
    Dice(int64_t x, int64_t y, uint64_t salt);

    double Next();
    double Between(double lowest, double highest) { return lowest + (highest - lowest) * Next(); }

private:
    uint64_t _state;
};

// From 0 to 1, with hills about 1 apart.
double SmoothNoise(double x, double y, uint64_t salt);

// The picture of one map tile.
class TileCanvas {
public:
    static constexpr int Size = 256;
    static constexpr int MaxZoom = 20;

    TileCanvas(int zoom, int x, int y);

    int const Zoom;
    double const PixelsPerWorld;
    MapBox const Box;

    cairo_t* Pen() const { return _pen.get(); }
    MapPoint ToPixels(MapPoint const& point) const
    {
        return {(point.X - Box.Min.X) * PixelsPerWorld, (point.Y - Box.Min.Y) * PixelsPerWorld};
    }

    void SetColor(uint32_t rgb, double alpha = 1) const;
    // These keep the path, so that one outline can be painted several times. Each Trace begins a new one.
    void Fill(uint32_t rgb, double alpha = 1) const;
    void Stroke(uint32_t rgb, double width) const;
    void Trace(std::vector<MapPoint> const& line) const;
    void TraceCircle(MapPoint center, double radius) const;
    void TraceBlob(MapPoint center, MapPoint radii, double unevenness, Dice& dice) const; // A dented ellipse.

    // Scatters one point in each square of a world-wide grid, and calls back with those within `reach` squares of the tile.
    template<typename Visit>
    void ForEachCell(double cellSize, double reach, uint64_t salt, Visit const& visit) const
    {
        auto const area = Box.Widened(reach * cellSize);
        for (double y = std::floor(area.Min.Y / cellSize); y * cellSize < area.Max.Y; ++y) {
            for (double x = std::floor(area.Min.X / cellSize); x * cellSize < area.Max.X; ++x) {
                Dice dice(int64_t(x), int64_t(y), salt);
                visit(MapPoint{(x + dice.Next()) * cellSize, (y + dice.Next()) * cellSize}, dice);
            }
        }
    }

    std::string ToJpeg() const;

private:
    std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> _surface;
    std::unique_ptr<cairo_t, decltype(&cairo_destroy)> _pen;
};

}
