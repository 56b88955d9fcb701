/*
 * Checks that a marker and its visual keep in step: a drag on the visual writes the marker's
 * position, and a new position moves the visual. A map with a fixed scale makes the expected
 * pixels easy to work out. The markers live in the static CustomMarkerSystem, so the fixture
 * removes them at the end, or they would reach the next test.
 */
#include "Lark/Maps/Screens/DraggableSprite.h"

#include "Lark/Maps/Screens/GPSTileSetControl.h"
#include "Stage/Drawing/Image.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using namespace Lark::Maps;
using namespace Lark::Stage;

namespace {

// A hundred pixels a degree; the lower part of the screen is no map.
struct TestMap : GPSTileSetControl {
    // Puts itself in place as the map control, so a test creates one before it expects a marker at
    // a pixel.
    TestMap() { instance = this; }
    // Zero means that there is no map under the place. The pixel {600, 900} gives {6, 9}, while
    // {700, 300} gives zero.
    Vec2 GetCoords(Vec2 place) const override { return place.Y < 500 ? Vec2() : place * 0.01f; }
    Vec2 GetScreenPosition(Vec2 coords) const override { return coords * 100; }
};

struct MarkerTest : StageTest {
    MarkerTest()
    {
        Templates::Define("Test/Markers", "<Node><CustomMarkerSystem/></Node>");
        Layer = Templates::Instantiate("Test/Markers", Root);
    }
    ~MarkerTest() { CustomMarkerSystem::RemoveAllMarkers(); }
    Node* Layer = nullptr;
};

}

TEST_CASE_FIXTURE(MarkerTest, "A marker follows the finger over the map, and stays where the map ends")
{
    TestMap const map;
    auto const target = CustomMarkerSystem::AddMarker(
        std::make_shared<CustomMarker>(Vec2{5, 10}, "TargetMarker", nullptr, nullptr, true));
    CustomMarkerSystem::UpdateMarkers();
    Step(2);
    REQUIRE(target->visualMarker);
    CHECK(target->visualMarker->GetNode()->WorldPosition() == Vec2{500, 1000});

    int drags = 0;
    auto const counting = target->OnDrag.Add([&](CustomMarker&) { ++drags; });
    Press({500, 1000});
    Move({600, 900});
    Move({700, 800});
    CHECK(target->Position == Vec2{7, 8});
    CHECK(target->visualMarker->GetNode()->WorldPosition() == Vec2{700, 800});
    CHECK(drags > 0);
    // There is no map at a height of 300, so the marker keeps {7, 8} from the last move and
    // doesn't jump to zero.
    Move({700, 300});
    Release({700, 300});
    CHECK(target->Position == Vec2{7, 8});

    auto const sprite = static_cast<DraggableSprite*>(target->visualMarker.Get());
    sprite->ToggleDraggable(false);
    // Over the map this gesture would end at {6, 9}; with dragging switched off nothing may
    // change.
    Drag({700, 800}, {600, 900});
    CHECK(target->Position == Vec2{7, 8});
}

TEST_CASE_FIXTURE(MarkerTest, "Markers are found by their id, and get their visual once there is a layer for them")
{
    Layer->SetActive(false);
    auto const user = CustomMarkerSystem::AddMarker(std::make_shared<CustomMarker>(Vec2{1, 6}, "UserMarker"));
    // A marker added without an id gets one of nine characters.
    CHECK(CustomMarkerSystem::AddMarker(std::make_shared<CustomMarker>(Vec2()))->markerId.size() == 9);
    CustomMarkerSystem::UpdateMarkers();
    CHECK_FALSE(user->visualMarker);
    TestMap const map;
    // The visual appears when the layer becomes active, without another call of UpdateMarkers.
    Layer->SetActive(true);
    REQUIRE(user->visualMarker);
    CustomMarkerSystem::SetMarkerPosition({2, 6}, "UserMarker");
    CHECK(user->visualMarker->GetNode()->WorldPosition() == Vec2{200, 600});
    CustomMarkerSystem::RemoveMarker(user);
    CHECK_FALSE(CustomMarkerSystem::GetMarker("UserMarker"));
    CHECK_FALSE(user->visualMarker);
}
