/*
 * Moves a simulated phone along a hole and counts the instructions of the frames that follow, on
 * the hole's map and then in score entry. Each page goes through the same comparison, and the
 * share walked carries on from one page to the next.
 */
#include "Lark/Maps/HoleMapTest.h"
#include "Lark/Maps/Services/LocationService.h"
#include "ScreenBenchmarks/Instructions.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Scene.h"

using namespace Lark;
using namespace Lark::Benchmarks;
using namespace Lark::Maps;

TEST_CASE_FIXTURE(HoleMapTest, "A new position in a round")
{
    constexpr int FramesOfAPoll = 70;
    float share = 0;
    auto const costOfSecond = [&](float step) {
        share += step;
        auto const place = Along(1, share);
        Phone<Device::SimulatedLocation>().SetPosition({place.Y, place.X, 5, 5});
        auto const count = CountInstructions([this] { DrawFrames(*this, FramesOfAPoll); });
        // The new place must have arrived within the counted frames, or the count would miss its
        // cost.
        REQUIRE(Services::Need<LocationService>().CurrentLocation().LocationVector == place);
        return count;
    };
    auto const compare = [&](std::string_view what) {
        costOfSecond(0.1f); // Glyphs are drawn.
        auto const walking = costOfSecond(0.1f);
        auto const standing = costOfSecond(0);
        auto const wholeScreen = CountInstructions([this] {
            for (auto const& root : GetScene().Roots()) {
                for (auto const graphic : root->GetComponentsInChildren<Stage::Graphic>())
                    graphic->MarkMeshDirty();
            }
            DrawFrames(*this);
        });
        // Subtracting the frames spent standing leaves only what the changed position costs.
        CheckRatio(what, walking - standing, wholeScreen, 0.75);
    };
    Play();
    WalkTo(Along(1, 0));
    OpenMap();
    compare("On the hole's map, a new position and drawing everything anew");
    PressBack();
    Settle();
    compare("In score entry, a new position and drawing everything anew");
}
