/*
 * Paints map tiles that look like pictures taken from the air. The holes are read from the
 * database once, on construction, and drawing a tile only reads them. Draw picks the holes that
 * reach into the tile and paints in layers: ground, holes, trees, grain. Ground and trees take
 * their look from noise at the world position and not from the tile, so neighbouring tiles fit
 * together. Both ask WoodsAt, so the dark tint of the wide view lies where trees stand close up.
 */
#include "Backend/Maps/AerialMap.h"

#include <iterator>

#include "Backend/Database.h"
#include "Backend/Json.h"

namespace Lark::Backend {

namespace {

using Holes = std::vector<AerialHole const*>;
using Surface = std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)>;

// Sizes of the landscape are in metres at the equator; towards the poles everything is smaller.
constexpr double Metre = 1 / 40'075'000.0;
constexpr double TreeSpacing = 11 * Metre;
constexpr int MinZoomForHoles = 11;
constexpr int MinZoomForTrees = 16;

enum Salt { Woods = 1, Groves, Patches, Trees, Grain };

// How much of the ground is under trees, from 0 to 1.
double WoodsAt(MapPoint const& point)
{
    double const x = point.X / Metre;
    double const y = point.Y / Metre;
    double const noise = 0.6 * SmoothNoise(x / 420, y / 420, Woods) + 0.4 * SmoothNoise(x / 60, y / 60, Groves);
    // Noise of 0.42 or less is open land and 0.62 or more is full wood; 0.5 gives (0.5 - 0.42) * 5
    // = 0.4.
    return std::fmin(1, std::fmax(0, (noise - 0.42) * 5));
}

// The woods keep clear of the holes, and line them.
double WoodsAt(MapPoint const& point, Holes const& holes)
{
    constexpr double Clearing = 26; // Real metres from the line of play.
    double nearest = 1e9;
    for (auto const hole : holes)
        nearest = std::fmin(nearest, hole->MetresTo(point));
    if (nearest < Clearing)
        return 0;
    // Between 26 and 52 metres from the line of play, noise decides where a dense grove stands;
    // elsewhere the usual woods go on. Without holes `nearest` stays at 1e9 and only the usual
    // woods count.
    bool const isInGrove =
        nearest < 2 * Clearing && SmoothNoise(point.X / Metre / 70, point.Y / Metre / 70, Trees) > 0.45;
    return isInGrove ? 0.85 : WoodsAt(point);
}

// Stretches a picture of size x size pixels over the tile, with the outermost pixels on its edges.
template<typename ColorAt>
void PaintPixels(TileCanvas const& tile, int size, ColorAt const& colorAt)
{
    Surface const picture(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, size, size), cairo_surface_destroy);
    auto const pixels = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(picture.get()));
    for (int i = 0; i < size * size; ++i)
        pixels[i] = colorAt(i % size, i / size);
    // Cairo has to be told that its pixels were written to directly.
    cairo_surface_mark_dirty(picture.get());
    double const scale = TileCanvas::Size / (size - 1.0);
    cairo_save(tile.Pen());
    cairo_scale(tile.Pen(), scale, scale);
    // Half a pixel back puts the centres of the outermost pixels on the tile's edges: with 49
    // pixels, the last centre lands at (48.5 - 0.5) * 256 / 48 = 256.
    cairo_set_source_surface(tile.Pen(), picture.get(), -0.5, -0.5);
    cairo_paint(tile.Pen());
    cairo_restore(tile.Pen());
}

uint32_t Mix(uint32_t from, uint32_t to, double share)
{
    uint32_t mixed = 0xFF000000;
    for (int shift = 0; shift < 24; shift += 8)
        mixed |= uint32_t((from >> shift & 255) * (1 - share) + (to >> shift & 255) * share) << shift;
    return mixed;
}

void DrawGround(TileCanvas const& tile, Holes const& holes)
{
    constexpr int Samples = 49;
    double const step = TileCanvas::Size / (Samples - 1.0) / tile.PixelsPerWorld;
    PaintPixels(tile, Samples, [&](int column, int row) {
        MapPoint const point{tile.Box.Min.X + column * step, tile.Box.Min.Y + row * step};
        double const x = point.X / Metre;
        double const y = point.Y / Metre;
        double const dryness = 0.6 * SmoothNoise(x / 34, y / 34, Patches) + 0.4 * SmoothNoise(x / 9, y / 9, Patches);
        // Dryness shows only above 0.45, and even at 1 the share is 0.55 * 1.3 = 0.715.
        auto const grass = Mix(0x466132, 0x787A4A, std::fmax(0, dryness - 0.45) * 1.3);
        // From zoom 16 on, DrawTrees shows the woods as single trees, so the tint goes.
        return Mix(grass, 0x26431F, tile.Zoom < MinZoomForTrees ? 0.85 * WoodsAt(point, holes) : 0);
    });
}

void DrawTrees(TileCanvas const& tile, Holes const& holes)
{
    constexpr uint32_t Crowns[] = {0x26431F, 0x2B4A22, 0x305226, 0x385C2B};
    struct Tree {
        MapPoint Center;
        double Radius;
        uint32_t Color;
    };
    std::vector<Tree> trees;
    // A shadow ends at most 1.35 * 0.9 = 1.22 cells from its tree, so a reach of 1.4 also finds
    // the trees outside the tile that show in it.
    tile.ForEachCell(TreeSpacing, /*reach=*/1.4, Trees, [&](MapPoint const& point, Dice& dice) {
        if (dice.Next() < WoodsAt(point, holes))
            trees.push_back({tile.ToPixels(point), dice.Between(0.5, 0.9) * TreeSpacing * tile.PixelsPerWorld,
                Crowns[int(dice.Next() * std::size(Crowns))]});
    });
    // All shadows come before the crowns, so that none falls on a neighbouring tree.
    for (auto const& [center, radius, color] : trees) {
        tile.TraceCircle({center.X + 0.35 * radius, center.Y + 0.35 * radius}, radius);
        tile.Fill(0x14260F, 0.5);
    }
    for (auto const& [center, radius, color] : trees) {
        tile.TraceCircle(center, radius);
        tile.Fill(color);
        tile.TraceCircle({center.X - 0.22 * radius, center.Y - 0.22 * radius}, 0.55 * radius);
        tile.Fill(0xB8E090, 0.08);
    }
}

// Takes the look of a drawing from the plain colours.
void DrawGrain(TileCanvas const& tile)
{
    constexpr double Darkest = 34; // Of 255.
    // The seed is fixed, so all tiles carry the same grain: black with an alpha from 0 to 33.
    Dice dice(0, 0, Grain);
    PaintPixels(tile, 129, [&](int, int) { return uint32_t(dice.Next() * Darkest) << 24; });
}

}

AerialMap::AerialMap(Database& database)
{
    auto const place = [](Json const& point) { return Place{Real(point, "lat"), Real(point, "lon")}; };
    for (Row const& row : database.Select("SELECT Scorecard FROM Courses ORDER BY Id")) {
        JsonObject const scorecard = row.Object("Scorecard");
        for (Json const& hole : List(scorecard, "Holes")) {
            if (Json const& ends = Member(hole, "FairwayGps"); ends.is_object())
                _holes.emplace_back(place(Member(ends, "Teebox")), place(Member(ends, "Green")),
                    int(Integer(hole, "Par")), std::ssize(_holes));
        }
    }
}

void AerialMap::Draw(TileCanvas const& tile) const
{
    Holes near;
    for (auto const& hole : _holes) {
        // Farther out than zoom 11 the list stays empty, so the woods don't clear for holes
        // either.
        if (tile.Zoom >= MinZoomForHoles && hole.Surroundings().Overlaps(tile.Box))
            near.push_back(&hole);
    }
    DrawGround(tile, near);
    for (auto const hole : near)
        hole->Draw(tile);
    if (tile.Zoom >= MinZoomForTrees)
        DrawTrees(tile, near);
    DrawGrain(tile);
}

}
