/*
 * Answers requests for map tiles, drawing them on demand and keeping the JPEGs in memory. One
 * TileMaker lives in the handler of the route and builds each map when a tile of its kind first
 * has to be drawn.
 */
#include <map>
#include <memory>
#include <optional>
#include <tuple>

#include "Backend/Api.h"
#include "Backend/Maps/AerialMap.h"
#include "Backend/Maps/TerrainMap.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

constexpr std::size_t MaxKeptTiles = 4000; // Some 15 KB each.

// Draws the tiles of both maps when they are first asked for.
class TileMaker {
public:
    Answer GetTile(Request& request)
    {
        auto const& kind = request.PathText("kind");
        auto const zoom = request.Id("z");
        auto const x = request.Id("x");
        auto const y = request.Id("y");
        // The zoom is checked before it is used to shift. At zoom 3, x and y go from 0 to 7.
        if ((kind != "aerial" && kind != "terrain") || zoom < 0 || zoom > TileCanvas::MaxZoom || x < 0 || y < 0
            || x >= 1 << zoom || y >= 1 << zoom)
            throw Refusal::NotFound("Tile");

        // This has to come before the reference below is taken, as clearing would invalidate it.
        if (_kept.size() >= MaxKeptTiles)
            _kept.clear();
        auto& jpeg = _kept[{kind, zoom, x, y}];
        // Empty means not drawn yet. If drawing throws, the entry stays empty and the next request
        // tries again.
        if (jpeg.empty()) {
            TileCanvas const tile{int(zoom), int(x), int(y)};
            if (kind == "aerial")
                (_aerial ? *_aerial : _aerial.emplace(request.Db)).Draw(tile);
            else
                (_terrain ? *_terrain : _terrain.emplace(request.Db, request.Server.ResourceFolder)).Draw(tile);
            jpeg = tile.ToJpeg();
        }
        return {jpeg, "image/jpeg"};
    }

private:
    std::optional<AerialMap> _aerial;
    std::optional<TerrainMap> _terrain;
    std::map<std::tuple<std::string, int64_t, int64_t, int64_t>, std::string> _kept;
};

void AddCalls(Api& api)
{
    api.Add("GET", "static/tiles/{kind}/{z}/{x}/{y}", Access::Anyone,
        [maker = std::make_shared<TileMaker>()](Request& request) { return maker->GetTile(request); });
}

}

extern Feature const Tiles{"Tiles", "", AddCalls, nullptr};

}
