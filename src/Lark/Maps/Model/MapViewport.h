#pragma once

#include <optional>
#include <span>
#include <vector>

#include "Lark/Maps/Model/Mercator.h"

namespace Lark::Maps {

// How a map looks at the world. Points of the view are canvas units from where Center is drawn, y upwards. At a whole
// zoom, a pixel of a tile is one unit.
struct MapViewport {
    Mercator Center;
    double Zoom = 3;
    float Heading = 0; // The compass direction that points up, in degrees.
    float Tilt = 0; // Degrees away from looking straight down.
    float Distance = 1000; // Of the camera, in units. It only shows when tilted.
    float Reach = 2560; // How far a tilted map is drawn towards the horizon.
    Stage::Rect Area; // What is seen.

    double UnitsPerWorld() const { return TileId::Size * std::exp2(Zoom); }
    float UnitsPerMetre(float latitude) const;

    // Of that very copy of the point. Nullopt when it lies behind a tilted camera.
    std::optional<Stage::Vec2> ToView(Mercator const& point) const;
    Mercator FromView(Stage::Vec2 point) const; // Beyond the horizon, the farthest point in that direction.
    void Pin(Mercator const& point, Stage::Vec2 viewPoint); // Moves the centre, so that the point is seen there.

    MercatorBox Bounds() const;
    // The middle ones first. Their X isn't wrapped, so that each lies where it is seen.
    std::vector<TileId> VisibleTiles() const;

    struct Framing {
        Stage::Vec2 Center;
        int Zoom = 0;
    };
    Framing Fit(std::span<Stage::Vec2 const> positions) const; // With north up. Needs at least one.

    friend bool operator==(MapViewport const&, MapViewport const&) = default;
};

}
