#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Backend/Maps/TileCanvas.h"

namespace Lark::Backend {

class Database;

// The wide view: coasts and borders from the atlas, the towns of the world, and invented woods, lakes and roads.
class TerrainMap {
public:
    TerrainMap(Database& database, std::string const& worldFolder);

    void Draw(TileCanvas const& tile) const;

private:
    struct Line {
        std::vector<MapPoint> Points;
        MapBox Box;
    };
    struct Town {
        std::string Name;
        MapPoint Point;
        int MinZoom = 0; // Farther out, its name would lie on that of an earlier town.
    };

    static Line Project(std::vector<Place> const& places);
    static void AddRoad(MapPoint from, MapPoint to, std::vector<Line>& roads);
    void AddRoads();
    void AddTown(std::string name, MapPoint point);

    void TraceLand(TileCanvas const& tile) const;
    static void TraceLines(TileCanvas const& tile, std::vector<Line> const& lines);
    void DrawNature(TileCanvas const& tile) const;
    void DrawTowns(TileCanvas const& tile) const;

    std::vector<Line> _shores; // Rings.
    std::vector<Line> _borders;
    std::vector<Line> _mainRoads; // Between towns.
    std::vector<Line> _sideRoads; // From each club to its town.
    std::vector<Town> _towns;
    std::vector<MapPoint> _clubs;
    std::unique_ptr<cairo_font_face_t, decltype(&cairo_font_face_destroy)> _font;
};

}
