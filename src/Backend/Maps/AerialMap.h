#pragma once

#include <vector>

#include "Backend/Maps/AerialHole.h"

namespace Lark::Backend {

class Database;

// Stands in for satellite pictures: the holes of all courses, in rough and woods that go on for ever.
class AerialMap {
public:
    explicit AerialMap(Database& database);

    void Draw(TileCanvas const& tile) const;

private:
    std::vector<AerialHole> _holes;
};

}
