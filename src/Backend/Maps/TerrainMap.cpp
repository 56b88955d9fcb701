/*
 * Paints the wide map in flat colours. The constructor gathers everything in world coordinates:
 * shores and borders, towns, clubs, and last the roads, which need both towns and clubs. Draw only
 * reads this and works in layers on the one path of the canvas: the outline of the land is
 * stroked, filled and turned into a clip, under which woods, lakes, borders and roads are painted.
 * Names come last, free of the clip. Shores, borders and roads are cut and thinned to the tile
 * before Cairo gets them.
 */
#include "Backend/Maps/TerrainMap.h"

#include <algorithm>
#include <numbers>
#include <utility>

#include <cairo-ft.h>

#include "Backend/Courses/Land.h"
#include "Backend/Database.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

constexpr uint32_t Water = 0xBFE2EC;
constexpr uint32_t Ground = 0xEEF2E3;
constexpr double Margin = 16; // Pixels around a tile from which a line may still reach into it.
constexpr double LongestRoad = 0.02; // Of the equator.
constexpr int MinZoomForTowns = 6;
constexpr int MinZoomForSideRoads = 9;

double Apart(MapPoint const& a, MapPoint const& b) { return std::hypot(a.X - b.X, a.Y - b.Y); }

// Whether a line shows both. The atlas has far more points than a small map has pixels.
bool AreSeenApart(MapPoint const& a, MapPoint const& b) { return std::abs(a.X - b.X) + std::abs(a.Y - b.Y) > 2.5; }

cairo_font_face_t* LoadFont(std::string const& path)
{
    std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)> const pattern(FcPatternCreate(), FcPatternDestroy);
    FcPatternAddString(pattern.get(), FC_FILE, reinterpret_cast<FcChar8 const*>(path.c_str()));
    FcPatternAddInteger(pattern.get(), FC_INDEX, 0);
    return cairo_ft_font_face_create_for_pattern(pattern.get());
}

// The part of a ring on one side of a line. Cairo can't take points that lie millions of pixels away.
std::vector<MapPoint> Clip(std::vector<MapPoint> const& ring, double MapPoint::* axis, double limit, double side)
{
    std::vector<MapPoint> kept;
    if (ring.empty())
        return kept;
    // Beginning with the last point takes in the edge that closes the ring.
    MapPoint const* from = &ring.back();
    for (MapPoint const *to = ring.data(), *end = to + ring.size(); to != end; from = to++) {
        double const before = (from->*axis - limit) * side;
        double const after = (to->*axis - limit) * side;
        if ((before >= 0) != (after >= 0)) {
            // The signs differ here, so the divisor can't be 0. With limit 10 and side 1, an edge
            // from 8 to 12 has -2 before and 2 after, so the share is 0.5 and the new point lies
            // at 10.
            double const share = before / (before - after);
            kept.push_back({std::lerp(from->X, to->X, share), std::lerp(from->Y, to->Y, share)});
        }
        if (after >= 0)
            kept.push_back(*to);
    }
    return kept;
}

// Cuts by one side of the box after another; -1 keeps what is up to the limit, 1 what is from the
// limit on. Where a ring leaves the box, the result runs along the box's edge, so the box has to
// be wider than what is seen.
std::vector<MapPoint> Clip(std::vector<MapPoint> const& ring, MapBox const& box)
{
    auto const band = Clip(Clip(ring, &MapPoint::Y, box.Max.Y, -1), &MapPoint::Y, box.Min.Y, 1);
    return Clip(Clip(band, &MapPoint::X, box.Max.X, -1), &MapPoint::X, box.Min.X, 1);
}

}

TerrainMap::TerrainMap(Database& database, std::string const& worldFolder)
    : _font(LoadFont(worldFolder + "/../fonts/Inter-Bold.otf"), cairo_font_face_destroy)
{
    Land const land(worldFolder);
    for (auto const& ring : land.Shores()) {
        Line& shore = _shores.emplace_back(Project(ring));
        auto const first = shore.Points.front();
        auto const last = shore.Points.back();
        // Project unwraps the ring, so one that goes around the world ends about 1 away from its
        // start. The two corners at Y 1.1 close it out of sight, below the map's edge at 1.
        if (std::abs(first.X - last.X) > 0.5) { // It runs around the south pole.
            shore.Points.insert(shore.Points.end(), {{last.X, 1.1}, {first.X, 1.1}});
            shore.Box.Include({first.X, 1.1});
        }
    }
    for (auto const& border : land.Borders())
        _borders.push_back(Project(border));

    Json const regions = ReadWorldFile(worldFolder, "places.json");
    for (Json const& region : regions.as_array()) {
        for (Json const& town : List(region, "Towns"))
            AddTown(ToText(town.at(0), ""), MapPoint::Of({ToReal(town.at(1), 0), ToReal(town.at(2), 0)}));
    }
    for (Row const& row : database.Select("SELECT Record FROM Courses GROUP BY ClubId")) {
        Json const place = Member(row.Object("Record"), "Geolocation");
        _clubs.push_back(MapPoint::Of({Real(place, "lat"), Real(place, "lon")}));
    }
    AddRoads();
}

// A line that crosses the 180th meridian goes on beyond the edge of the world.
TerrainMap::Line TerrainMap::Project(std::vector<Place> const& places)
{
    Line line;
    line.Points.reserve(places.size());
    double lastX = MapPoint::Of(places.front()).X;
    for (auto const& place : places) {
        auto point = MapPoint::Of(place);
        // Takes the turn of the world nearest to the previous point: after 0.99, a point at 0.01
        // differs by -0.98, which rounds to -1, so it becomes 1.01. The first place is the start,
        // so the list must not be empty.
        lastX = point.X -= std::round(point.X - lastX);
        line.Points.push_back(point);
        line.Box.Include(point);
    }
    return line;
}

void TerrainMap::AddTown(std::string name, MapPoint point)
{
    constexpr MapPoint NameSize{240, 60}; // Pixels.
    int zoom = MinZoomForTowns;
    auto const isInTheWay = [&](Town const& other) {
        double const pixels = std::ldexp(TileCanvas::Size, zoom);
        return std::abs(other.Point.X - point.X) * pixels < NameSize.X
            && std::abs(other.Point.Y - point.Y) * pixels < NameSize.Y;
    };
    // Two towns 0.001 apart on one parallel are 16 pixels apart at zoom 6; only zoom 10, with 262
    // pixels, has room for a name of 240. At MaxZoom the search ends, even if the town is still
    // crowded.
    while (zoom < TileCanvas::MaxZoom && std::ranges::any_of(_towns, isInTheWay))
        ++zoom;
    _towns.push_back({std::move(name), point, zoom});
}

void TerrainMap::AddRoads()
{
    // A copy, because sorting would reorder the list that the loop below walks through.
    auto towns = _towns;
    auto const sortFrom = [&](MapPoint const& point) {
        // Puts only the nearest three in order, so there must be at least three towns.
        std::ranges::partial_sort(
            towns, towns.begin() + 3, {}, [&](Town const& town) { return Apart(town.Point, point); });
    };
    for (auto const& town : _towns) {
        sortFrom(town.Point);
        // The town itself is at 0 with no distance, so its nearest neighbours are at 1 and 2. Two
        // towns that choose each other add their road twice, and AddRoad lays both in the same
        // place.
        AddRoad(town.Point, towns[1].Point, _mainRoads);
        AddRoad(town.Point, towns[2].Point, _mainRoads);
    }
    for (auto const& club : _clubs) {
        sortFrom(club);
        AddRoad(club, towns[0].Point, _sideRoads);
    }
}

// It winds the same way from either end.
void TerrainMap::AddRoad(MapPoint from, MapPoint to, std::vector<Line>& roads)
{
    constexpr int Steps = 160;
    if (Apart(from, to) > LongestRoad)
        return;
    // The noise below depends on which end is which, so the western end goes first.
    if (from.X > to.X)
        std::swap(from, to);
    Line& road = roads.emplace_back();
    for (int i = 0; i <= Steps; ++i) {
        double const share = double(i) / Steps;
        double const winding = SmoothNoise(share * 4, from.X * 1e5, 1) + 0.15 * SmoothNoise(share * 22, to.X * 1e5, 2);
        // The winding averages about 0.57, so the road sways to both sides, by at most 0.58 * 0.25
        // = 0.145 of its length. The sine brings it back to the line at both ends.
        double const aside = (winding - 0.57) * 0.25 * std::sin(share * std::numbers::pi);
        road.Points.push_back({std::lerp(from.X, to.X, share) + aside * (to.Y - from.Y),
            std::lerp(from.Y, to.Y, share) - aside * (to.X - from.X)});
        road.Box.Include(road.Points.back());
    }
}

void TerrainMap::Draw(TileCanvas const& tile) const
{
    auto const pen = tile.Pen();
    tile.SetColor(Water);
    cairo_paint(pen);
    cairo_set_fill_rule(pen, CAIRO_FILL_RULE_EVEN_ODD);
    cairo_set_line_join(pen, CAIRO_LINE_JOIN_BEVEL); // Round joins take long on a coast full of islands.
    TraceLand(tile);
    // The ground then covers the inner half of this line and leaves a band along the coast: 2
    // pixels at zoom 3, where the line is 4 wide.
    tile.Stroke(0xA9D3E0, std::min(1 + tile.Zoom, 10));
    tile.Fill(Ground);

    cairo_save(pen);
    // Fill has kept the outline, so it can limit the painting to land until the restore. Clipping
    // also empties the path.
    cairo_clip(pen);
    DrawNature(tile);
    TraceLines(tile, _borders);
    tile.Stroke(0xBCC5B4, 2.5);
    auto const drawRoads = [&](std::vector<Line> const& roads, double width) {
        TraceLines(tile, roads);
        // The whole network gets its darker edge before the white, so that crossings stay open.
        tile.Stroke(0xD9DFD2, width * 1.6);
        tile.Stroke(0xFFFFFF, width);
    };
    if (tile.Zoom >= MinZoomForSideRoads)
        drawRoads(_sideRoads, std::min(tile.Zoom - 5, 10));
    if (tile.Zoom >= MinZoomForTowns)
        drawRoads(_mainRoads, std::min(2 * tile.Zoom - 9, 14));
    cairo_restore(pen);

    DrawTowns(tile);
}

void TerrainMap::TraceLand(TileCanvas const& tile) const
{
    auto const area = tile.Box.Widened(Margin / tile.PixelsPerWorld);
    // A shore that runs past the edge of the world has to show on the other side too: a point at X
    // 1.01 appears at 0.01 with copy 1.
    for (double const copy : {-1, 0, 1}) {
        MapBox const shifted{{area.Min.X + copy, area.Min.Y}, {area.Max.X + copy, area.Max.Y}};
        for (auto const& shore : _shores) {
            if (!shore.Box.Overlaps(shifted) || Apart(shore.Box.Min, shore.Box.Max) * tile.PixelsPerWorld < 3)
                continue;
            // Without this, the first line would start from the previous ring. A ring that is
            // clipped to nothing adds nothing.
            cairo_new_sub_path(tile.Pen());
            MapPoint last{-1e9, -1e9};
            for (auto const& point : Clip(shore.Points, shifted)) {
                auto const pixel = tile.ToPixels({point.X - copy, point.Y});
                if (AreSeenApart(pixel, last)) {
                    cairo_line_to(tile.Pen(), pixel.X, pixel.Y);
                    last = pixel;
                }
            }
            cairo_close_path(tile.Pen());
        }
    }
}

void TerrainMap::TraceLines(TileCanvas const& tile, std::vector<Line> const& lines)
{
    auto const area = tile.Box.Widened(Margin / tile.PixelsPerWorld);
    cairo_new_path(tile.Pen());
    for (auto const& line : lines) {
        if (!line.Box.Overlaps(area))
            continue;
        // Tells whether the pen already stands at the start of the next piece; after a gap it has
        // to be moved there.
        bool isJoined = false;
        MapPoint last;
        for (std::size_t i = 1; i < line.Points.size(); ++i) {
            MapBox piece;
            piece.Include(line.Points[i - 1]);
            piece.Include(line.Points[i]);
            bool const wasJoined = std::exchange(isJoined, piece.Overlaps(area));
            if (!isJoined)
                continue;
            if (!wasJoined) {
                last = tile.ToPixels(line.Points[i - 1]);
                cairo_move_to(tile.Pen(), last.X, last.Y);
            }
            auto const pixel = tile.ToPixels(line.Points[i]);
            // Skipped points leave `last` alone, so small steps add up until they show. The end of
            // the line is kept even when it is close.
            if (AreSeenApart(pixel, last) || i + 1 == line.Points.size()) {
                cairo_line_to(tile.Pen(), pixel.X, pixel.Y);
                last = pixel;
            }
        }
    }
}

// Every second zoom brings smaller woods and lakes between the large ones.
void TerrainMap::DrawNature(TileCanvas const& tile) const
{
    for (bool const isLake : {false, true}) {
        // Zoom 7 has level 8 alone, zoom 9 adds level 10, and from zoom 13 on all four levels are
        // there. Lakes follow in a second round, on top of the woods.
        for (int level = 8; level <= std::min(tile.Zoom + 1, 14); level += 2) {
            double const cell = std::ldexp(1, -level);
            // The salt differs by level and kind: 16 for woods and 17 for lakes at level 8. A wood
            // extends at most 0.38 * 1.3 * 1.27 = 0.63 cells, which the reach of 0.7 covers.
            tile.ForEachCell(cell, /*reach=*/0.7, uint64_t(2 * level + isLake), [&](MapPoint const& point, Dice& dice) {
                double const radius = cell * (isLake ? dice.Between(0.05, 0.13) : dice.Between(0.15, 0.38));
                // A lake extends at most 1.3 * 1.27 = 1.65 radii, so a distance of two keeps it
                // off the club.
                auto const floods = [&](MapPoint const& club) { return Apart(club, point) < 2 * radius; };
                if (dice.Next() > (isLake ? 0.25 : 0.4) || (isLake && std::ranges::any_of(_clubs, floods)))
                    return;
                double const pixels = radius * tile.PixelsPerWorld;
                tile.TraceBlob(tile.ToPixels(point), {pixels * dice.Between(0.8, 1.3), pixels}, 0.14, dice);
                tile.Fill(isLake ? Water : 0xD3E6C6);
            });
        }
    }
}

void TerrainMap::DrawTowns(TileCanvas const& tile) const
{
    constexpr double LongestName = 400; // Pixels.
    // Names run to the right of their towns, so a town far outside the tile may still write into
    // it.
    auto const area = tile.Box.Widened(LongestName / tile.PixelsPerWorld);
    cairo_set_font_face(tile.Pen(), _font.get());
    cairo_set_line_join(tile.Pen(), CAIRO_LINE_JOIN_ROUND);
    cairo_set_font_size(tile.Pen(), 32);
    // Draw has set the even-odd rule, which would leave holes where parts of letters overlap.
    cairo_set_fill_rule(tile.Pen(), CAIRO_FILL_RULE_WINDING);
    for (auto const& town : _towns) {
        if (tile.Zoom < town.MinZoom || !area.Contains(town.Point))
            continue;
        auto const point = tile.ToPixels(town.Point);
        tile.TraceCircle(point, 6);
        // The text joins the path of the circle, so both get their white edge and their colour
        // together.
        cairo_move_to(tile.Pen(), point.X + 16, point.Y + 11);
        cairo_text_path(tile.Pen(), town.Name.c_str());
        tile.Stroke(0xFFFFFF, 6);
        tile.Fill(0x36493F);
    }
}

}
