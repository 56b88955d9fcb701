#pragma once

#include "Stage/Geometry.h"

namespace Lark::Maps {

// Where the map lies under the screen. The map that is shown says so for everybody who stands on it; without a map there
// is no instance. Coordinates are longitude and latitude, screen positions pixels from the lower left corner.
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
