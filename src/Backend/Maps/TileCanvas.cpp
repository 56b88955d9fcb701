/*
 * Supplies the geometry, the repeatable randomness and the drawing tools for map tiles. A canvas
 * knows its part of the world square and converts positions to pixels. Shapes are traced into the
 * Cairo path and then painted with Fill or Stroke, and ToJpeg encodes the finished surface. Dice
 * and SmoothNoise use no shared state, so equal coordinates and salt give equal numbers on
 * whichever tile asks.
 */
#include "Backend/Maps/TileCanvas.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <numbers>

#include <jpeglib.h>

namespace Lark::Backend {

namespace {

constexpr double Pi = std::numbers::pi;
constexpr double MaxLatitude = 85.06;
constexpr int JpegQuality = 88;

}

MapPoint MapPoint::Of(Place const& place)
{
    // At a pole atanh would be infinite, hence the limit, which lies just outside the square.
    // Latitude 0 and longitude 0 give 0.5 and 0.5.
    double const latitude = std::clamp(place.Latitude, -MaxLatitude, MaxLatitude) * Pi / 180;
    return {(place.Longitude + 180) / 360, 0.5 - std::atanh(std::sin(latitude)) / (2 * Pi)};
}

void MapBox::Include(MapPoint const& point)
{
    // A new box has its minimum above its maximum, so the first point sets both.
    Min = {std::fmin(Min.X, point.X), std::fmin(Min.Y, point.Y)};
    Max = {std::fmax(Max.X, point.X), std::fmax(Max.Y, point.Y)};
}

Dice::Dice(int64_t x, int64_t y, uint64_t salt)
    : _state(uint64_t(x) * 0xD6E8FEB86659FD93 ^ uint64_t(y) * 0xCA5A826395121157 ^ salt * 0xA0761D6478BD642F)
{
}

// SplitMix64.
double Dice::Next()
{
    uint64_t bits = _state += 0x9E3779B97F4A7C15;
    bits = (bits ^ bits >> 30) * 0xBF58476D1CE4E5B9;
    bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
    // The upper 53 bits fit a double exactly, so the result stays below 1 and can be scaled to an
    // index.
    return double((bits ^ bits >> 31) >> 11) * 0x1p-53;
}

double SmoothNoise(double x, double y, uint64_t salt)
{
    auto const column = int64_t(std::floor(x));
    auto const row = int64_t(std::floor(y));
    auto const blend = [](double from, double to, double share) {
        // The slope is 0 at both ends, so no creases show along the grid. A share of 0.25 counts
        // as 0.0625 * 2.5 = 0.156.
        return from + (to - from) * share * share * (3 - 2 * share);
    };
    auto const along = [&](int64_t line) {
        return blend(Dice(column, line, salt).Next(), Dice(column + 1, line, salt).Next(), x - double(column));
    };
    return blend(along(row), along(row + 1), y - double(row));
}

// Tile 3 at zoom 2 covers 0.75 to 1 of the world. The pen is declared after the surface it draws
// on, so it is made later and destroyed first.
TileCanvas::TileCanvas(int zoom, int x, int y)
    : Zoom(zoom),
      PixelsPerWorld(std::ldexp(Size, zoom)),
      Box{{std::ldexp(x, -zoom), std::ldexp(y, -zoom)}, {std::ldexp(x + 1, -zoom), std::ldexp(y + 1, -zoom)}},
      _surface(cairo_image_surface_create(CAIRO_FORMAT_RGB24, Size, Size), cairo_surface_destroy),
      _pen(cairo_create(_surface.get()), cairo_destroy)
{
    cairo_set_line_join(Pen(), CAIRO_LINE_JOIN_ROUND);
    cairo_set_line_cap(Pen(), CAIRO_LINE_CAP_ROUND);
}

void TileCanvas::SetColor(uint32_t rgb, double alpha) const
{
    // Red isn't masked, so the top byte of the colour has to be 0.
    cairo_set_source_rgba(Pen(), (rgb >> 16) / 255.0, (rgb >> 8 & 255) / 255.0, (rgb & 255) / 255.0, alpha);
}

void TileCanvas::Fill(uint32_t rgb, double alpha) const
{
    SetColor(rgb, alpha);
    cairo_fill_preserve(Pen());
}

void TileCanvas::Stroke(uint32_t rgb, double width) const
{
    SetColor(rgb);
    cairo_set_line_width(Pen(), width);
    cairo_stroke_preserve(Pen());
}

void TileCanvas::Trace(std::vector<MapPoint> const& line) const
{
    cairo_new_path(Pen());
    for (auto const& point : line)
        cairo_line_to(Pen(), point.X, point.Y);
}

void TileCanvas::TraceCircle(MapPoint center, double radius) const
{
    cairo_new_path(Pen());
    cairo_arc(Pen(), center.X, center.Y, radius, 0, 2 * Pi);
}

void TileCanvas::TraceBlob(MapPoint center, MapPoint radii, double unevenness, Dice& dice) const
{
    constexpr int Corners = 56;
    double const phases[] = {dice.Between(0, 2 * Pi), dice.Between(0, 2 * Pi), dice.Between(0, 2 * Pi)};
    cairo_new_path(Pen());
    for (int i = 0; i < Corners; ++i) {
        double const angle = 2 * Pi * i / Corners;
        // Whole numbers of waves let the outline meet itself. The dent stays within 1.95, so an
        // unevenness of 0.14 gives sizes between 0.73 and 1.27.
        double const dent = std::sin(2 * angle + phases[0]) + 0.7 * std::sin(3 * angle + phases[1])
            + 0.25 * std::sin(5 * angle + phases[2]);
        double const size = 1 + unevenness * dent;
        cairo_line_to(Pen(), center.X + radii.X * size * std::cos(angle), center.Y + radii.Y * size * std::sin(angle));
    }
    cairo_close_path(Pen());
}

std::string TileCanvas::ToJpeg() const
{
    cairo_surface_flush(_surface.get());
    jpeg_error_mgr errors;
    jpeg_compress_struct jpeg;
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    // The library allocates the buffer itself; its address and size are final only after
    // jpeg_finish_compress.
    jpeg_mem_dest(&jpeg, &bytes, &size);
    jpeg.image_width = jpeg.image_height = Size;
    jpeg.input_components = 4;
    // Cairo's pixels lie in memory as blue, green, red and an unused byte on little-endian
    // machines. This has to be set before jpeg_set_defaults, which builds on it.
    jpeg.in_color_space = JCS_EXT_BGRX;
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, JpegQuality, TRUE);
    jpeg_start_compress(&jpeg, TRUE);
    for (int y = 0; y < Size; ++y) {
        JSAMPROW row =
            cairo_image_surface_get_data(_surface.get()) + y * cairo_image_surface_get_stride(_surface.get());
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    std::unique_ptr<unsigned char, decltype(&std::free)> const owner(bytes, std::free);
    return {bytes, bytes + size};
}

}
