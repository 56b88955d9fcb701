/*
 * Checks the calculations behind the map without showing one: projection, bearings, midpoints,
 * fitting, the merging of courses, the place of a label and the tile cache on the disk. Most
 * viewport checks start from ViewOf, which looks at a longitude and latitude through an area of
 * 1080 by 1920. Points in that view are counted from its middle with Y upwards, unlike the pixels
 * of a screen.
 */
#include <algorithm>
#include <filesystem>

#include <doctest/doctest.h>

#include "Core/IOUtils.h"
#include "Core/TemporaryFolder.h"
#include "Lark/Maps/Model/ClusterMarker.h"
#include "Lark/Maps/Model/MapViewport.h"
#include "Lark/Maps/Model/SegmentLabel.h"
#include "Lark/Maps/Screens/MapUtils.h"
#include "Lark/Maps/Services/TileDiskCache.h"

using namespace Lark;
using namespace Lark::Maps;
using doctest::Approx;
using Stage::Vec2;

namespace {

MapViewport ViewOf(Vec2 center, double zoom)
{
    return {.Center = Mercator::Of(center), .Zoom = zoom, .Area = {-540, -960, 1080, 1920}};
}

// The ids of the courses in each pin or bubble.
std::vector<std::vector<int64_t>> Shown(ClusterMarker const& root, Vec2 center, int zoom)
{
    std::vector<MarkerItem const*> items;
    // The groups keep the order in which the root hands out its items, and the checks below
    // compare that order too.
    root.GetMarkers(zoom, ViewOf(center, zoom).Bounds(), items);
    std::vector<std::vector<int64_t>> groups;
    for (auto const item : items)
        groups.push_back(item->GetCourses());
    return groups;
}

}

TEST_CASE("A turned and tilted map finds the place under a point again, and has a tile there")
{
    for (auto const [heading, tilt] : {Vec2{0, 0}, Vec2{90, 0}, Vec2{-137, 0}, Vec2{30, 25}}) {
        // So close to the 180th meridian, the view has places on both sides of it. The zoom lies
        // between two levels, and the tiles are expected at the lower one, 16.
        auto view = ViewOf({179.999f, -17}, 16.6);
        view.Heading = heading;
        view.Tilt = tilt;
        auto const tiles = view.VisibleTiles();
        for (Vec2 const point : {Vec2{-539, -959}, Vec2{539, 959}, Vec2{539, -959}, Vec2{-100, 700}}) {
            auto const place = view.FromView(point);
            CHECK((*view.ToView(place) - point).Length() < 0.01f);
            // Exactly one: a tile may be neither missing in a turned view nor listed twice where
            // the world wraps round.
            CHECK(std::ranges::count(tiles, TileId::At(place, 16)) == 1);
        }
    }
}

TEST_CASE("At the bearing of a hole, its green lies straight above its tee")
{
    Vec2 const tee{18, 59};
    // The greens lie to the east, the south-west and the north.
    for (Vec2 const green : {Vec2{18.005f, 59}, Vec2{17.997f, 58.998f}, Vec2{18, 59.003f}}) {
        auto view = ViewOf(tee, 17);
        view.Heading = MapUtils::GetBearing(tee, green);
        auto const seen = *view.ToView(Mercator::Of(green));
        CHECK(std::abs(seen.X) < 0.1f);
        // With the green straight ahead, its height in the view is the whole distance: metres
        // times the units per metre at latitude 59.
        CHECK(seen.Y == Approx(MapDistance(tee, green) * view.UnitsPerMetre(59)).epsilon(0.001));
    }
}

TEST_CASE("Short holes are shown closer, and long ones from farther away")
{
    // The holes run along a meridian, where a degree is about 111,195 metres, so 200 metres become
    // 0.0018 degrees.
    for (auto const& [metres, offset] : {std::pair{200, 2}, {500, 1}, {700, 0}, {2200, -1}, {4100, -2}})
        CHECK(MapUtils::GetZoomOffsetForHole({10, 0}, {10, float(metres) / 111'195}, /*closer=*/false) == offset);
    // This is about 700 metres, 0.0063 times 111,195, which gave 0 above without the closer view.
    CHECK(MapUtils::GetZoomOffsetForHole({10, 0}, {10, 0.0063f}, /*closer=*/true) == 2);
}

TEST_CASE("Halfway across the 180th meridian lies nearby")
{
    // The plain mean of 179.998 and -179.998 is 0, on the other side of the world.
    for (auto const& [from, to] :
        {std::pair{Vec2{179.998f, -17}, Vec2{-179.998f, -17.002f}}, {{179.999f, -17}, {-179.997f, -17}}}) {
        auto const middle = Midpoint(from, to);
        CHECK(MapDistance(from, middle) == Approx(MapDistance(from, to) / 2).epsilon(0.01));
        CHECK(MapDistance(to, middle) == Approx(MapDistance(from, to) / 2).epsilon(0.01));
    }
}

TEST_CASE("Positions on both sides of the 180th meridian are fitted the short way round")
{
    // They are 3 degrees apart across the meridian, not 357, so the middle is 178 + 1.5.
    std::vector<Vec2> const islands{{178, -17}, {-179, -16}};
    auto const fit = ViewOf({}, 3).Fit(islands);
    CHECK(fit.Center.X == Approx(179.5));
    CHECK(fit.Zoom == 8);
}

TEST_CASE("Courses merge and part with the zoom, and only those in the view are shown")
{
    ClusterMarker root;
    CHECK(Shown(root, {}, 2).empty());
    int64_t id = 0;
    // Courses 1 and 2 share a place, 3 lies a little to the east of them, and 4 and 5 face each
    // other across the 180th meridian.
    for (Vec2 const place : {Vec2{18, 59.3f}, {18, 59.3f}, {18.05f, 59.3f}, {179.9f, -17}, {-179.9f, -17}})
        root.Add(std::make_unique<CourseMarker>(place, ++id));

    using Groups = std::vector<std::vector<int64_t>>;
    CHECK(Shown(root, {}, 2) == Groups{{1, 2, 3, 4, 5}});
    CHECK(Shown(root, {18, 59.3f}, 6) == Groups{{1, 2, 3}});
    CHECK(Shown(root, {18, 59.3f}, 13) == Groups{{1, 2}, {3}});
    // No zoom parts two courses at the same place, and course 3 is out of view by now.
    CHECK(Shown(root, {18, 59.3f}, 20) == Groups{{1, 2}});
    CHECK(Shown(root, {179.99f, -17}, 10) == Groups{{4}, {5}});
    CHECK(Shown(root, {-179.99f, -17}, 10) == Groups{{4}, {5}});
}

TEST_CASE("The length of a shot slides into view on a close map, also along a level or upright line")
{
    struct Case {
        Vec2 From, To;
        float Zoom;
        Vec2 Label;
    };
    // At zoom 18 the label stays in the middle, (900 + 5000) / 2 = 2950, though that is off the
    // screen. At zoom 20 it slides along the line to 1536. In the last case both ends are one
    // point, and the label must still get a usable place.
    for (auto const& [from, to, zoom, label] : {
             Case{{500, 900}, {500, 5000}, 18, {500, 2950}},
             Case{{500, 900}, {500, 5000}, 20, {500, 1536}},
             Case{{100, 900}, {100, 5000}, 20, {100, 1536}}, // In the margin all along.
             Case{{-3000, 100}, {600, 100}, 20, {200, 100}},
             Case{{500, 1800}, {500, 5000}, 20, {500, 1890}}, // No closer to the end.
             Case{{500, 900}, {500, 900}, 20, {500, 900}},
         })
        CHECK((LabelPosition(from, to, {0, 0, 1080, 1920}, zoom) - label).Length() < 0.1f);
}

TEST_CASE("The tiles on the disk stay below their limit, and those in use stay longest")
{
    Testing::TemporaryFolder const folder;
    TileDiskCache cache(folder.Path, 1000);
    auto age = std::chrono::hours(100);
    for (char const* name : {"a", "b", "c"}) {
        cache.Write(name, std::string(300, *name));
        // The ages are 100, 99 and 98 hours, so "a" is the oldest file until it is read.
        std::filesystem::last_write_time(
            folder.Path + "/" + name, std::filesystem::file_time_type::clock::now() - age--);
    }
    CHECK(cache.Read("a") == std::string(300, 'a'));
    // A fourth file would make 1200 of 1000 bytes. Reading "a" has just renewed it, so "b" is now
    // the oldest and goes.
    cache.Write("d", std::string(300, 'd'));

    CHECK(IOUtils::DirSize(folder.Path) <= 1000);
    CHECK(cache.Read("a"));
    CHECK(cache.Read("d"));
    CHECK_FALSE(cache.Read("b"));
}
