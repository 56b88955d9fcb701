/*
 * Drives the one shared map manager with simulated fingers, wheel and time, and checks where
 * places land on the screen. Before a case begins, the fixture shows a satellite map around Home
 * at zoom 10; its references lead to the manager's own control and viewport, so a check sees the
 * state after the last step. The manager outlives a case, which is why the fixture clears the
 * markers at the end.
 */
#include "Lark/Maps/Screens/MapManager.h"

#include "Lark/Maps/Screens/DraggableSprite.h"
#include "Lark/Maps/Screens/MapCameraOrbitController.h"
#include "Stage/StageTest.h"

using namespace Lark;
using namespace Lark::Maps;
using namespace Lark::Stage;
using doctest::Approx;

namespace {

struct MapTest : StageTest {
    // Longitude comes first, then latitude.
    static constexpr Vec2 Home{18, 59};

    MapManager& Host = MapManager::Instance();
    GPSTileSetControl& Control = Host.Control();
    MapViewport const& View = Host.Map().Viewport();

    MapTest()
    {
        Host.ShowMap(MapTypes::Satellite, {.Target = Home, .Zoom = 10});
        Step();
    }
    ~MapTest() { CustomMarkerSystem::RemoveAllMarkers(); }

    bool IsAt(Vec2 place, Vec2 pixel) const { return (Control.GetScreenPosition(place) - pixel).Length() < 1; }

    // From either side of the screen's middle, to either side of it at this offset.
    void MoveTwoFingers(Vec2 offset)
    {
        Vec2 const middle{540, 960};
        Vec2 const start{200, 0};
        Press(middle + start, 0);
        Press(middle - start, 1);
        // An eighth is exact in binary, so the last round has a share of exactly 1 and the fingers
        // arrive where they are released.
        for (float share = 0.125f; share <= 1; share += 0.125f) {
            TheScene.GetInput().PointerMove(0, middle + Lerp(start, offset, share));
            Move(middle - Lerp(start, offset, share), 1);
        }
        Release(middle + offset, 0);
        Release(middle - offset, 1);
    }
};

}

TEST_CASE_FIXTURE(MapTest, "The place under a finger or the wheel stays there, and a flick glides on and stops")
{
    auto const place = Control.GetCoords({300, 600});
    Press({300, 600});
    Move({400, 700});
    Move({700, 900});
    // The finger rests before it lifts, so no glide may follow.
    Wait(0.2f);
    Release({700, 900});
    Wait(0.5f);
    CHECK(IsAt(place, {700, 900}));

    TheScene.GetInput().Wheel({700, 900}, {0, 4});
    Step();
    CHECK(View.Zoom == 11);
    CHECK(IsAt(place, {700, 900}));

    // The place goes up with the finger from 900 to 600; a Y under 500 takes a glide of more than
    // 100 beyond that.
    Drag({700, 900}, {700, 600});
    Wait(2);
    auto const rest = Control.GetScreenPosition(place);
    CHECK(rest.Y < 500);
    Wait(1);
    CHECK(IsAt(place, rest));
}

TEST_CASE_FIXTURE(MapTest, "Two fingers zoom and turn the map, within its range and locks")
{
    // Each finger goes from 200 to 400 away from the middle: twice as far is one level more, 10 to
    // 11. The line between them turns from level to upright, hence 90 degrees.
    MoveTwoFingers({0, 400});
    CHECK(View.Zoom == Approx(11).epsilon(0.01));
    CHECK(View.Heading == Approx(90));
    Host.CameraOrbit().OnDrag({0, 50});
    CHECK(View.Tilt == 0);

    Host.ShowMap(MapTypes::Terrain, {.LockPan = true, .LockTilt = false, .SkipTargeting = true});
    Host.Map().SetZoomRange(5, 11.5f);
    MoveTwoFingers({0, 400});
    CHECK(View.Zoom == 11.5);
    CHECK(View.Heading == 0);
    Host.CameraOrbit().OnDrag({0, 50});
    CHECK(View.Tilt == 10);
    // A drag of 50 tilted by 10, so 425 would add 85 and make 95, but the tilt ends at 80.
    Host.CameraOrbit().OnDrag({0, 425});
    CHECK(View.Tilt == 80);
}

TEST_CASE_FIXTURE(MapTest, "A smooth zoom takes the short ways, and the next one starts from its end")
{
    Control.ZoomOnPoint({179, 10}, 8, 170);
    Control.SmoothZoomOnPoint({-179, 10}, 10, -170);
    Wait(0.2f);
    // The short way from 179 to -179 crosses the 180th meridian, where either sign may come up.
    // The heading passes 180 likewise, while the long ways would pass 0.
    CHECK(std::abs(Host.Map().Center().X) > 179.9f);
    CHECK(View.Heading == Approx(180).epsilon(0.01));

    Control.SmoothZoomOnPoint(Home, 12);
    // The new zoom first puts the unfinished one at its end, before time goes on.
    CHECK(View.Zoom == 10);
    Wait(0.5f);
    CHECK(IsAt(Home, {540, 960}));
    CHECK(View.Zoom == 12);
    // A whole turn counts as 0 here.
    CHECK(std::remainder(View.Heading, 360) == Approx(0));
}

TEST_CASE_FIXTURE(MapTest, "A marker follows the finger and the map, and stays where the map ends")
{
    auto const target =
        CustomMarkerSystem::AddMarker(std::make_shared<CustomMarker>(Home, "TargetMarker", nullptr, nullptr, true));
    CustomMarkerSystem::UpdateMarkers();
    Step(2);
    REQUIRE(target->visualMarker);

    int drags = 0;
    auto const counting = target->OnDrag.Add([&](CustomMarker&) { ++drags; });
    Press({540, 960});
    Move({600, 900});
    Move({700, 800});
    CHECK(drags > 0);
    // Above the top edge there is no map, so the marker keeps its last place at {700, 800}.
    Move({700, -300});
    Release({700, -300});
    CHECK(IsAt(target->Position, {700, 800}));
    CHECK(IsAt(Home, {540, 960}));

    auto const dropped = target->Position;
    // From here the same kind of drag moves the map instead, and the marker keeps its coordinates
    // but not its pixel.
    static_cast<DraggableSprite*>(target->visualMarker.Get())->ToggleDraggable(false);
    Drag({700, 800}, {600, 900});
    CHECK(target->Position == dropped);
    CHECK_FALSE(IsAt(Home, {540, 960}));
    CHECK(IsAt(dropped, target->visualMarker->GetNode()->WorldPosition()));
}

TEST_CASE_FIXTURE(MapTest, "A marker gets its visual once the map shows, and a removed one lets go of it")
{
    Host.HideMap(/*onlyCamera=*/false);
    auto const user = CustomMarkerSystem::AddMarker(std::make_shared<CustomMarker>(Vec2{1, 6}, "UserMarker"));
    CustomMarkerSystem::UpdateMarkers();
    CHECK_FALSE(user->visualMarker);
    Host.ShowMap(MapTypes::Satellite, {.ResetMarkers = false, .SkipTargeting = true});
    REQUIRE(user->visualMarker);
    CustomMarkerSystem::SetMarkerPosition(Home, "UserMarker");
    auto const visual = user->visualMarker;
    CHECK(IsAt(Home, visual->GetNode()->WorldPosition()));

    CustomMarkerSystem::RemoveMarker(user);
    CHECK_FALSE(CustomMarkerSystem::GetMarker("UserMarker"));
    auto const next = CustomMarkerSystem::AddMarker(std::make_shared<CustomMarker>(Home));
    CustomMarkerSystem::UpdateMarkers();
    CHECK(next->markerId.size() == 9);
    REQUIRE(next->visualMarker.Get() == visual.Get());
    // The visual now belongs to the next marker, so moving the removed one must leave it alone.
    user->MoveTo({17, 58});
    CHECK_FALSE(user->visualMarker);
    CHECK(IsAt(Home, visual->GetNode()->WorldPosition()));
}
