// A frame of the course map, up to its triangles. No tile ever comes here, and no frame waits for one.
// A frame costs as much as its pins, about one a tile. So the flights stay at zooms where 400 courses fill the screen too.
#include <cmath>
#include <cstdio>
#include <random>

#include "Benchmarks/Benchmarks.h"
#include "Core/MainLoop.h"
#include "Lark/Maps/Screens/MapManager.h"
#include "Stage/Drawing/DrawList.h"
#include "Stage/Scene.h"

namespace Lark::Benchmarks {

namespace {

constexpr int Frames = 120;

// Over an area of the size of Europe.
std::vector<Courses::CoursePtr> ScatterCourses(int count, Stage::Vec2 middle)
{
    std::mt19937 random(7);
    std::uniform_real_distribution<float> offset(-15, 15);
    std::vector<Courses::CoursePtr> courses;
    for (int id = 1; id <= count; ++id) {
        auto const& course = courses.emplace_back(std::make_shared<Courses::Course>());
        course->CourseId = id;
        course->Geolocation = {middle.Y + offset(random), std::remainder(middle.X + offset(random), 360.f)};
    }
    return courses;
}

struct Flight {
    char const* Name;
    Stage::Vec2 Middle;
    float Degrees; // From west to east.
    float FromZoom;
    float ToZoom;
};

double SecondsPerFrame(Flight const& flight, int courseCount)
{
    Stage::Scene scene({1080, 1920});
    Stage::DrawList triangles;
    auto& host = Maps::MapManager::Instance();
    host.ShowMap(Maps::MapTypes::Terrain, {.LockPan = true});
    host.MarkerGenerator().ShowCourses(ScatterCourses(courseCount, flight.Middle));
    auto const fly = [&] {
        for (int frame = 0; frame < Frames; ++frame) {
            float const share = float(frame) / Frames;
            host.Control().ZoomOnPoint(flight.Middle + Stage::Vec2{(share - 0.5f) * flight.Degrees, 0},
                Stage::Lerp(flight.FromZoom, flight.ToZoom, share));
            scene.Step();
            triangles.Build(scene, Stage::View::WholeScreen(scene));
        }
    };
    double best = 1e9;
    for (int run = 0; run < 8; ++run)
        best = std::min(best, Seconds(fly));
    return best / Frames;
}

}

bool MeasureMap()
{
    MainLoop::SteerClock(1.0 / 60);
    bool isFast = true;
    for (auto const& flight : {Flight{"Panning", {10, 45}, 16, 6, 6}, Flight{"Zooming", {10, 45}, 0, 4, 8},
             Flight{"Panning across the 180th meridian", {180, -30}, 16, 6, 6}}) {
        double const few = SecondsPerFrame(flight, 400);
        double const many = SecondsPerFrame(flight, 40'000);
        std::printf("%s: a frame takes %.3f ms over 400 courses, %.3f ms over 40,000, ratio %.2f (at most 2)\n",
            flight.Name, few * 1e3, many * 1e3, many / few);
        isFast = isFast && many <= 2 * few;
    }
    MainLoop::SteerClock(0);
    return isFast;
}

}
