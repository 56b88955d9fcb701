/*
 * Checks map tiles by the colour at a place on earth. ColorAt turns latitude and longitude into a
 * tile address and a pixel, fetches the tile through GetTile and decodes the JPEG as far as that
 * pixel's row. The tests then compare colour channels with margins instead of exact values.
 */
#include <cmath>
#include <cstdio>
#include <vector>

#include <doctest/doctest.h>
#include <fmt/format.h>
#include <jpeglib.h>

#include "Backend/Server.h"
#include "Backend/TestServer.h"

using namespace Lark::Backend;

namespace {

struct Rgb {
    int R, G, B;
};

TestAnswer GetTile(std::string const& path)
{
    return TestClient("").Get(SharedServer().StaticRoot() + "tiles/" + path);
}

Rgb ColorAt(std::string const& kind, int zoom, double latitude, double longitude)
{
    // Web Mercator: the whole part is the tile, the fraction the place within it. Zoom 2 at 24
    // north, 20 east gives x 2.22 and y 1.73, hence tile 2/2/1, pixel column 56 and row 185.
    double const x = std::ldexp((longitude + 180) / 360, zoom);
    double const y = std::ldexp((1 - std::asinh(std::tan(latitude * M_PI / 180)) / M_PI) / 2, zoom);
    auto const tile = GetTile(fmt::format("{}/{}/{}/{}", kind, zoom, int(x), int(y)));
    REQUIRE(tile.Status == 200);

    jpeg_error_mgr errors;
    jpeg_decompress_struct jpeg;
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, reinterpret_cast<unsigned char const*>(tile.Body.data()), tile.Body.size());
    jpeg_read_header(&jpeg, TRUE);
    jpeg_start_decompress(&jpeg);
    std::vector<unsigned char> row(jpeg.output_width * 3);
    // Each pass overwrites the same buffer, so the wanted row is what remains. For row 185 the
    // loop ends once 186 rows are read; it counts on tiles 256 pixels high.
    for (JSAMPROW target = row.data(); jpeg.output_scanline <= (y - int(y)) * 256;)
        jpeg_read_scanlines(&jpeg, &target, 1);
    jpeg_destroy_decompress(&jpeg);
    auto const at = std::size_t((x - int(x)) * 256) * 3;
    return {row.at(at), row.at(at + 1), row.at(at + 2)};
}

}

TEST_CASE("The wide map has land and sea where the earth has them, also at the date line and from close up")
{
    struct Case {
        int Zoom;
        double Latitude, Longitude;
        bool IsLand;
    };
    // Longitudes 179.5 and -178 fall into the last and the first tile column of zoom 5, on either
    // side of the date line.
    for (auto const [zoom, latitude, longitude, isLand] : {Case{2, 24, 20, true}, Case{2, 30, -40, false},
             Case{5, 67, 179.5, true}, Case{5, 67, -178, true}, Case{5, 67, 0, false}, Case{3, -82, 60, true},
             Case{6, 57.45, 18.5, true}, Case{6, 56, 19.5, false}, Case{20, 57.5, 20, false}}) {
        CAPTURE(zoom);
        CAPTURE(latitude);
        CAPTURE(longitude);
        auto const color = ColorAt("terrain", zoom, latitude, longitude);
        CHECK((color.B < color.R + 15) == isLand);
    }
}

TEST_CASE("The aerial map has a bright green where a hole ends")
{
    auto const golfer = NewGolfer();
    Json holes;
    // Looks for a course whose first hole has GPS data; the loop below then expects a green for
    // every hole.
    for (int id = 1001; !holes.is_array() || !Member(holes.at(0), "FairwayGps").is_object(); ++id)
        holes = golfer.Get(fmt::format("2/course/{}?scorecard=true", id)).Data.at("Scorecard").at("Holes");
    for (Json const& hole : holes.as_array()) {
        Json const& green = hole.at("FairwayGps").at("Green");
        auto const color = ColorAt("aerial", 18, Real(green, "lat"), Real(green, "lon"));
        CHECK(color.G > 165);
        CHECK(color.G > color.R + 30);
    }
}

TEST_CASE("Tiles outside the world are refused")
{
    // Zoom 3 has columns 0 to 7, so column 8 is the first one outside.
    for (char const* path : {"aerial/21/0/0", "aerial/3/8/0", "terrain/3/0/-1", "terrain/99/0/0", "moon/1/0/0"})
        CHECK(GetTile(path).Status / 100 == 4);
}
