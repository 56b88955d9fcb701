#pragma once

#include "Backend/Maps/TileCanvas.h"

namespace Lark::Backend {

// A hole from above. Only its tee and green are known; fairway, bunkers and water follow from them and from the seed.
class AerialHole {
public:
    AerialHole(Place const& tee, Place const& green, int par, int64_t seed);

    MapBox const& Surroundings() const { return _surroundings; } // Farther away, the hole changes nothing.
    double MetresTo(MapPoint const& point) const; // From the line of play.
    void Draw(TileCanvas const& tile) const;

private:
    // These draw in metres, with the tee at the origin and the green on the x axis.
    void DrawFairway(TileCanvas const& tile, Dice& dice) const;
    void DrawGreen(TileCanvas const& tile, Dice& dice) const;
    void DrawTees(TileCanvas const& tile) const;

    MapPoint _tee;
    MapPoint _direction;
    double _metre; // In the Mercator square, at this latitude.
    double _length;
    int _par;
    int64_t _seed;
    MapBox _surroundings;
};

}
