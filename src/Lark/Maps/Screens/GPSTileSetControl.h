#pragma once

#include "Stage/Geometry.h"

namespace Lark::Maps {

// Converts between screen positions and map coordinates. The visible map provides the instance; without a map there is
// none. Coordinates are longitude and latitude, screen positions are pixels from the lower left corner.
class GPSTileSetControl {
public:
    virtual ~GPSTileSetControl()
    {
        if (instance == this)
            instance = nullptr;
    }

    virtual Stage::Vec2 GetCoords(Stage::Vec2 screenPosition) const = 0; // (0, 0) beside the map.
    virtual Stage::Vec2 GetScreenPosition(Stage::Vec2 coords) const = 0;

    static inline GPSTileSetControl* instance = nullptr;
};

}
