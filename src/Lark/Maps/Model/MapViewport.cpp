/*
 * Converts between world positions and points of a view that can be turned and tilted, and builds
 * on that to pin a position, list the tiles to draw and find a zoom that fits a set of positions.
 * ToView and FromView are inverses in front of the horizon, so a change to the projection has to
 * be made in both. View points are measured from Center, with Y growing ahead.
 */
#include "Lark/Maps/Model/MapViewport.h"

#include <algorithm>
#include <numbers>

namespace Lark::Maps {

using Stage::Vec2;

namespace {

constexpr double Radian = std::numbers::pi / 180;
constexpr double Equator = 40'030'174; // Metres, on the sphere of MapDistance.
constexpr double SharpnessBias = 0.25; // The next level of tiles takes over a little before its own zoom.
constexpr int ClosestFit = 14; // A single position is still shown with its surroundings.
constexpr float FitMargin = 120; // Room for a pin on every side.

}

float MapViewport::UnitsPerMetre(float latitude) const
{
    // Mercator stretches distances by 1 / cos(latitude): at 60 degrees a metre takes twice as many
    // units as at the equator.
    return float(UnitsPerWorld() / (Equator * std::cos(latitude * Radian)));
}

std::optional<Vec2> MapViewport::ToView(Mercator const& point) const
{
    double const scale = UnitsPerWorld();
    double const east = (point.X - Center.X) * scale;
    // Mercator Y grows southwards, hence the swapped order.
    double const north = (Center.Y - point.Y) * scale;
    double const sine = std::sin(Heading * Radian);
    double const cosine = std::cos(Heading * Radian);
    double const right = east * cosine - north * sine;
    double const ahead = east * sine + north * cosine;
    // Perspective divisor: 1 at the centre, larger ahead and smaller behind. Near or below 0 the
    // point is level with the eye or behind it and has no place in the view.
    double const depth = 1 + ahead * std::sin(Tilt * Radian) / Distance;
    if (depth < 0.01)
        return std::nullopt;
    return Vec2{float(right / depth), float(ahead * std::cos(Tilt * Radian) / depth)};
}

Mercator MapViewport::FromView(Vec2 point) const
{
    double const rise = std::sin(Tilt * Radian) / Distance;
    // Solves ToView's Y = ahead * cos / (1 + ahead * rise) for ahead, which gives Y / (cos - Y *
    // rise).
    double const slope = std::cos(Tilt * Radian) - point.Y * rise;
    // Towards the horizon slope falls to 0 and then below it. Comparing by multiplication catches
    // both without dividing, and such points end at Reach.
    double const ahead = Tilt > 0 && point.Y > Reach * slope ? Reach : point.Y / slope;
    double const right = point.X * (1 + ahead * rise);
    double const sine = std::sin(Heading * Radian);
    double const cosine = std::cos(Heading * Radian);
    double const scale = UnitsPerWorld();
    return {Center.X + (right * cosine + ahead * sine) / scale, Center.Y - (ahead * cosine - right * sine) / scale};
}

void MapViewport::Pin(Mercator const& point, Vec2 viewPoint)
{
    auto const there = FromView(viewPoint);
    // FromView adds an offset to Center, so moving Center by the difference brings the point under
    // viewPoint.
    Center = {Center.X + point.X - there.X, Center.Y + point.Y - there.Y};
}

MercatorBox MapViewport::Bounds() const
{
    auto bounds = MercatorBox::Around(FromView(Area.Min()));
    // All four corners count, since in a turned or tilted view any of them can lie furthest out.
    for (Vec2 const corner : {Area.Max(), Vec2{Area.Left(), Area.Top()}, Vec2{Area.Right(), Area.Bottom()}})
        bounds.Include(FromView(corner));
    return bounds;
}

std::vector<TileId> MapViewport::VisibleTiles() const
{
    // Zoom 12.8 gives 13.05 and so level 13, while 12.7 gives 12.95 and stays at 12.
    int const level = std::min(int(Zoom + SharpnessBias), TileId::MaxZoom);
    auto const bounds = Bounds();
    auto const first = TileId::At(bounds.Min, level);
    auto const last = TileId::At(bounds.Max, level);
    // The box around a turned view holds tiles that aren't seen.
    double const turn = std::abs(std::sin(Heading * Radian)) + std::abs(std::cos(Heading * Radian));
    // Side of the square around a turned tile: the plain tile size at heading 0, about 1.41 times
    // that at 45 degrees.
    auto const size = float(turn * UnitsPerWorld() / (1 << level));
    auto const isSeen = [&](TileId const& tile) {
        // Tiles have no uniform size in a tilted view, so the whole box is kept. Without tilt the
        // depth is 1, so ToView below has a value.
        if (Tilt > 0)
            return true;
        auto const middle = *ToView(tile.Box().Center());
        return Area.Overlaps({middle.X - size / 2, middle.Y - size / 2, size, size});
    };

    std::vector<TileId> tiles;
    for (TileId tile = first; tile.Y <= last.Y; ++tile.Y) {
        for (tile.X = first.X; tile.X <= last.X; ++tile.X) {
            if (isSeen(tile))
                tiles.push_back(tile);
        }
    }
    // Tiles nearest the centre come first, counted in steps across and down.
    std::ranges::sort(tiles, {}, [middle = TileId::At(Center, level)](TileId const& tile) {
        return std::abs(tile.X - middle.X) + std::abs(tile.Y - middle.Y);
    });
    return tiles;
}

MapViewport::Framing MapViewport::Fit(std::span<Vec2 const> positions) const
{
    // Positions on both sides of the 180th meridian lie closer together in a world that is cut at Greenwich.
    auto const boxAround = [&](Mercator const& middleOfWorld) {
        // Needs at least one position, as front() of an empty span is undefined.
        auto box = MercatorBox::Around(Mercator::Of(positions.front()).Near(middleOfWorld));
        for (auto const position : positions)
            box.Include(Mercator::Of(position).Near(middleOfWorld));
        return box;
    };
    auto const width = [](MercatorBox const& box) { return box.Max.X - box.Min.X; };
    // Longitudes 179 and -179 span about 0.994 of the world around 0.5 but only 0.006 around 0, so
    // the second box wins. A tie goes to the first.
    auto const box = std::ranges::min(boxAround({.X = 0.5}), boxAround({.X = 0}), {}, width);

    // The result is centred on the view's origin, so the nearer edge on each axis sets the limit.
    double const halfWidth = std::min(-Area.Left(), Area.Right()) - FitMargin;
    double const halfHeight = std::min(-Area.Bottom(), Area.Top()) - 2 * FitMargin;
    auto const fits = [&](int zoom) {
        double const half = (TileId::Size << zoom) / 2.0;
        return width(box) * half <= halfWidth && (box.Max.Y - box.Min.Y) * half <= halfHeight;
    };
    int zoom = ClosestFit;
    // Steps down from the closest zoom. Zoom 1 is returned even if the positions don't fit there.
    while (zoom > 1 && !fits(zoom))
        --zoom;
    return {box.Center().Position(), zoom};
}

}
