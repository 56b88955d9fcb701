/*
 * Paints a golf hole onto map tiles from little more than its two ends, its par and a seed. The
 * constructor derives the direction, the length in metres and the box that the hole can affect.
 * Draw moves the pen into the hole's own metres and paints fairway, pond, green and tees in this
 * order, later ones over earlier ones. One sequence of dice runs through these steps, so an added
 * or moved roll changes everything after it.
 */
#include "Backend/Maps/AerialHole.h"

#include <numbers>

namespace Lark::Backend {

namespace {

constexpr double Pi = std::numbers::pi;
constexpr double Reach = 90; // Metres.

constexpr uint32_t SemiRough = 0x547A38;
constexpr uint32_t Fairway = 0x6E9A49;
constexpr uint32_t Apron = 0x5E8B3F;
constexpr uint32_t Collar = 0x79A951;
constexpr uint32_t Green = 0x93C466;

// Lighter lanes inside the current outline, as the mower leaves them.
void Mow(TileCanvas const& tile, MapPoint center, double radius, double laneWidth, double angle)
{
    auto const pen = tile.Pen();
    // The clip takes the current path, so the outline must still be there when this is called, and
    // it is used up afterwards.
    cairo_save(pen);
    cairo_clip(pen);
    cairo_translate(pen, center.X, center.Y);
    cairo_rotate(pen, angle);
    // Twelve lanes with gaps as wide as themselves, reaching 12 widths to either side: 19.2 metres
    // on a green.
    for (double across = -12 * laneWidth; across < 12 * laneWidth; across += 2 * laneWidth)
        cairo_rectangle(pen, -radius, across, 2 * radius, laneWidth);
    tile.Fill(0xFFFFFF, 0.07);
    cairo_restore(pen);
}

void DrawBunker(TileCanvas const& tile, MapPoint center, double size, double angle, Dice& dice)
{
    cairo_save(tile.Pen());
    cairo_translate(tile.Pen(), center.X, center.Y);
    cairo_rotate(tile.Pen(), angle);
    tile.TraceBlob({}, {size, 0.55 * size}, 0.13, dice);
    // Half of a stroke lies outside the outline. The fill covers the inner half, so 0.9 metres of
    // rim remain.
    tile.Stroke(0x3F5C2A, 1.8);
    tile.Fill(0xE9DCB4);
    tile.Stroke(0xC6B382, 0.5);
    cairo_restore(tile.Pen());
}

void DrawPond(TileCanvas const& tile, MapPoint center, MapPoint radii, Dice& dice)
{
    tile.TraceBlob(center, radii, 0.11, dice);
    tile.Stroke(0xC9B98A, 5.5);
    tile.Fill(0x234D5B);
    tile.Stroke(0x2C5B68, 3);
}

}

// The world is 1 wide for 360 degrees, hence the size of a metre at the tee's latitude. Tee and
// green must lie apart, as the direction is divided by their distance.
AerialHole::AerialHole(Place const& tee, Place const& green, int par, int64_t seed)
    : _tee(MapPoint::Of(tee)), _metre(1 / (360 * tee.MetresPerLongitude())), _par(par), _seed(seed)
{
    auto const end = MapPoint::Of(green);
    double const length = std::hypot(end.X - _tee.X, end.Y - _tee.Y);
    _direction = {(end.X - _tee.X) / length, (end.Y - _tee.Y) / length};
    _length = length / _metre;
    _surroundings.Include(_tee);
    _surroundings.Include(end);
    _surroundings = _surroundings.Widened(Reach * _metre);
}

// Turns the point into distances along and across the line. Between the ends only the second
// counts; 30 metres past the green and 40 to the side make 50.
double AerialHole::MetresTo(MapPoint const& point) const
{
    double const x = (point.X - _tee.X) / _metre;
    double const y = (point.Y - _tee.Y) / _metre;
    double const along = x * _direction.X + y * _direction.Y;
    double const beyond = along < 0 ? along : along > _length ? along - _length : 0;
    double const across = y * _direction.X - x * _direction.Y;
    return std::sqrt(beyond * beyond + across * across);
}

void AerialHole::Draw(TileCanvas const& tile) const
{
    auto const origin = tile.ToPixels(_tee);
    double const scale = _metre * tile.PixelsPerWorld;
    cairo_save(tile.Pen());
    cairo_translate(tile.Pen(), origin.X, origin.Y);
    cairo_rotate(tile.Pen(), std::atan2(_direction.Y, _direction.X));
    cairo_scale(tile.Pen(), scale, scale);

    // Starts anew from the seed in each call, so that neighbouring tiles show the same hole.
    Dice dice(_seed, 0, 1);
    DrawFairway(tile, dice);
    // On a par 3 the pond lies halfway. Otherwise it is 70 metres out, before the fairway, which
    // starts at 104 at the earliest.
    if (dice.Next() < (_par == 3 ? 0.6 : 0.25))
        DrawPond(tile, {_par == 3 ? _length / 2 : 70, dice.Between(-5, 5)}, {dice.Between(16, 23), 14}, dice);
    DrawGreen(tile, dice);
    DrawTees(tile);
    cairo_restore(tile.Pen());
}

void AerialHole::DrawFairway(TileCanvas const& tile, Dice& dice) const
{
    constexpr int Steps = 60;
    constexpr double EndRadius = 18;
    double const start = _par == 3 ? _length - 42 : dice.Between(104, 125);
    double const end = _length - 6;
    double const bend = dice.Between(0, 2 * Pi);
    double const waist = dice.Between(0, 2 * Pi);
    // A point at `x` on one side: 1 and -1 are the two edges, and larger values lie outside. Half
    // the width varies from 11 to 16 metres and shrinks to nothing over the last 18 at both ends.
    // The sway of up to 6 metres fades over the last 70, to lead into the green.
    auto const edge = [&](double x, double side) {
        double const inCap = std::fmax(0, 1 - std::fmin(x - start, end - x) / EndRadius);
        double const width =
            (13.5 + 2.5 * std::sin(x / 23 + waist + side)) * std::sqrt(std::fmax(0, 1 - inCap * inCap));
        return MapPoint{x, 6 * std::sin(x / 55 + bend) * std::fmin(1, (_length - x) / 70) + side * width};
    };
    std::vector<MapPoint> outline;
    // The first half runs out along one edge, the second comes back along the other.
    for (int i = 0; i <= 2 * Steps; ++i) // The points crowd at both round ends.
        outline.push_back(edge(std::lerp(start, end, (1 - std::cos(Pi * i / Steps)) / 2), i < Steps ? 1 : -1));
    tile.Trace(outline);
    tile.Stroke(SemiRough, 9);
    tile.Fill(Fairway);
    Mow(tile, {(start + end) / 2, 0}, _length / 2, 4.5, dice.Between(-0.12, 0.12));

    // Holes of up to 250 metres get no fairway bunkers, as the first lies at 195 or more and the
    // last over 55 before the green.
    for (double x = dice.Between(195, 235); x < _length - 55; x += dice.Between(35, 170))
        DrawBunker(tile, edge(x, dice.Next() < 0.5 ? 1.15 : -1.15), dice.Between(6, 9), dice.Between(-0.3, 0.3), dice);
}

void AerialHole::DrawGreen(TileCanvas const& tile, Dice& dice) const
{
    MapPoint const center{_length, 0};
    MapPoint const radii{dice.Between(13, 16), dice.Between(10, 12.5)};
    tile.TraceBlob(center, radii, 0.06, dice);
    // The wider stroke goes first: the apron shows from 1.3 to 3.5 metres outside the green,
    // beyond the collar.
    tile.Stroke(Apron, 7);
    tile.Stroke(Collar, 2.6);
    tile.Fill(Green);
    Mow(tile, center, 20, 1.6, dice.Between(0.5, 1.1));

    double angle = dice.Between(0, 2 * Pi);
    // Three steps take up 5.1 radians at most, less than a full turn of 6.28, so that four bunkers
    // don't come round to the first.
    for (int count = int(dice.Between(2, 5)); count > 0; --count, angle += dice.Between(1.2, 1.7)) {
        MapPoint const place{center.X + (radii.X + 7) * std::cos(angle), (radii.Y + 7) * std::sin(angle)};
        // The quarter turn lays the long side of the bunker along the edge of the green.
        DrawBunker(tile, place, dice.Between(4.5, 7), angle + Pi / 2, dice);
    }
}

void AerialHole::DrawTees(TileCanvas const& tile) const
{
    for (double const x : {0.0, 16.0, 31.0}) {
        // cairo_rectangle adds to the current path, which cairo_restore doesn't reset. Without a
        // new one, earlier shapes could be painted again.
        cairo_new_path(tile.Pen());
        cairo_rectangle(tile.Pen(), x - 4, -2.5, 8, 5);
        tile.Stroke(SemiRough, 6);
        tile.Stroke(Collar, 2);
        tile.Fill(Collar);
    }
}

}
