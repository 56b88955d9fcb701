// No tile ever comes here, and no frame waits for one.
#include <cmath>
#include <random>

#include "Lark/Maps/Screens/MapManager.h"
#include "ScreenBenchmarks/Instructions.h"

using namespace Lark;
using namespace Lark::Benchmarks;
using namespace Lark::Maps;

namespace {

constexpr int Frames = 40;

// Over an area of the size of Europe.
std::vector<Courses::CoursePtr> ScatterCourses(int count, Stage::Vec2 middle)
{
    // The fixed seed gives the same places in each run, and the first 400 of 40,000 courses are
    // the very 400 of the smaller map.
    std::mt19937 random(7);
    std::uniform_real_distribution<float> offset(-15, 15);
    std::vector<Courses::CoursePtr> courses;
    for (int id = 1; id <= count; ++id) {
        auto const& course = courses.emplace_back(std::make_shared<Courses::Course>());
        course->CourseId = id;
        // Latitude comes first. The remainder brings a longitude back to between -180 and 180: 190
        // becomes -170.
        course->Geolocation = {middle.Y + offset(random), std::remainder(middle.X + offset(random), 360.f)};
    }
    return courses;
}

struct Flight {
    std::string Name;
    Stage::Vec2 Middle;
    float Degrees; // From west to east.
    float FromZoom;
    float ToZoom;
};

int64_t CountFlight(Testing::AppTest& app, Flight const& flight, int courseCount)
{
    auto& host = MapManager::Instance();
    host.MarkerGenerator().ShowCourses(ScatterCourses(courseCount, flight.Middle));
    auto const fly = [&] {
        for (int frame = 0; frame < Frames; ++frame) {
            // The share runs from 0 to 39/40, so a flight of 16 degrees goes from 8 west of the
            // middle to 7.6 east of it.
            float const share = float(frame) / Frames;
            host.Control().ZoomOnPoint(flight.Middle + Stage::Vec2{(share - 0.5f) * flight.Degrees, 0},
                Stage::Lerp(flight.FromZoom, flight.ToZoom, share));
            DrawFrames(app);
        }
    };
    fly(); // Pins are made and glyphs drawn.
    // The second flight takes the same path as the first, so what was made on the way is there
    // already.
    return CountInstructions(fly) / Frames;
}

}

TEST_CASE_FIXTURE(Testing::AppTest, "A frame of the course map")
{
    SignIn();
    Server.Silence("GET static/tiles/*/*/*/*");
    Open("/coursemap");
    Wait(2);
    for (auto const& flight : {Flight{"Panning", {10, 45}, 16, 6, 6},
             Flight{"Panning across the 180th meridian", {180, -30}, 16, 6, 6}, Flight{"Zooming", {10, 45}, 0, 4, 8},
             Flight{"Zooming close, where 400 leave the map empty,", {10, 45}, 0, 8, 12}}) {
        auto const few = CountFlight(*this, flight, 400);
        // A hundred times the courses may cost at most twice the instructions.
        CheckRatio(flight.Name + " over 40,000 courses and over 400", CountFlight(*this, flight, 40'000), few, 2);
    }
}
