/*
 * Plays rounds on the hole map and compares what score entry and the map show with distances
 * worked out from the same coordinates. A typical test starts a round, walks to a share of the way
 * from tee to green and opens the map; some open a course or a round by its route. Labels and
 * points are found by name, while camera, tiles and planner are reached through the shared
 * MapManager. Walking, zooming and changing the hole take time to show, so waits stand before the
 * checks.
 */
#include "Lark/Maps/Screens/Hole/ShotPlanner.h"
#include "Lark/Maps/HoleMapTest.h"

#include "Device/Permissions.h"
#include "Lark/Maps/Screens/TileLayer.h"
#include "Lark/Maps/Services/InRoundGps.h"
#include "Lark/Shell/TriggersAPI.h"

using namespace Lark;
using namespace Lark::Maps;
using GameSession::GameManager::CurrentHole;
using Stage::Vec2;

namespace {

// Holes are counted from 1. The course needs a par five, as nothing else ends the search.
int FirstParFive(Courses::Course const& course)
{
    int first = 1;
    while (course.GetHole(first).Par != 5)
        ++first;
    return first;
}

TileLayer& TilesOfMap() { return *MapManager::Instance().GetNode()->GetComponentInChildren<TileLayer>(); }

}

TEST_CASE_FIXTURE(HoleMapTest, "A walk from tee to green shows the true distances, in score entry and on the map")
{
    double unitsPerMetre = 1;
    std::string unit = "m";
    // Keeps the defaults above. The test runs once for each of the two subcases, from a fresh
    // fixture.
    SUBCASE("in metres") {}
    SUBCASE("in yards")
    {
        Server.ChangeUser("nora.lindqvist", R"({"Units":"us"})");
        RefreshUser();
        unitsPerMetre = 1 / 0.9144;
        unit = "yds";
    }
    // Rounding to whole metres is off by half a metre at most. In yards that half metre is 0.55,
    // and rounding again adds up to 0.5, which makes 1.05.
    double const rounding = unit == "m" ? 0.51 : 1.06; // Yards are made of whole metres.
    // Compares a label with the way that is left from the given share to the green, in the unit of
    // the subcase.
    auto const agrees = [&](std::string_view label, float share) {
        return std::abs(NumberIn(label) - Haversine(Along(1, share), Along(1, 1)) * unitsPerMetre) < rounding;
    };
    Play();
    CHECK(Shows("Length"));
    CHECK(agrees("Head/Large/Distance", 0));

    WalkTo(Along(1, 0));
    OpenMap();
    for (float const share : {0.f, 0.3f, 0.62f, 0.9f}) {
        WalkTo(Along(1, share));
        CAPTURE(share);
        CHECK(agrees("Distance/Value", share));
        CHECK(agrees("ToGreen", share));
        CHECK(TextOf("Distance/Unit") == unit);
        CHECK((FindNode("UserPoint")->WorldPosition() - OnScreen(Along(1, share))).Length() < 1);
    }
    CHECK_FALSE(FindNode("DragPoint")); // The green is one shot away.

    // Score entry has to go on following the golfer once the map is closed.
    PressBack();
    for (float const share : {0.5f, 0.97f, 1.f}) {
        WalkTo(Along(1, share));
        CHECK(agrees("Head/Large/Distance", share));
        CHECK(TextOf("Head/Large/Distance").ends_with(">" + unit + "</size>"));
    }
    CHECK(Shows("To the green"));
    // The golfer is on the green, but a fix that may be 900 m off isn't used, so score entry goes
    // back to the length of the hole.
    Phone<Device::SimulatedLocation>().SetPosition({Along(1, 1).Y, Along(1, 1).X, /*HorizontalAccuracy=*/900, 5});
    Wait(2);
    CHECK(Shows("Length"));
}

TEST_CASE_FIXTURE(HoleMapTest, "A new position leaves the camera and the tiles alone, and a far one isn't followed")
{
    Play();
    WalkTo(Along(1, 0) + Vec2{0, 0.0105f}); // 1.17 km from the tee.
    OpenMap();
    // From this far away the plan starts at the tee, with a StartPoint in place of the golfer's
    // UserPoint.
    CHECK(FindNode("StartPoint"));
    CHECK_FALSE(FindNode("Accuracy"));

    int moves = 0;
    auto const counting = MapManager::Instance().OnPositionChange.Add([&] { ++moves; });
    WalkTo(Along(1, 0.2f));
    CHECK(FindNode("UserPoint"));
    CHECK(FindNode("Accuracy"));
    // The golfer came into range and the plan changed, yet the camera mustn't have moved.
    CHECK(moves == 0);
    WalkTo(Along(1, 0) + Vec2{0, 0.0105f});
    CHECK(FindNode("StartPoint")); // The plan forgets where the golfer stood before.
    CHECK_FALSE(FindNode("UserPoint"));
    // Measured from the tee again, and not from the fifth of the way where the golfer was followed
    // before.
    CHECK(std::abs(NumberIn("ToGreen") - Haversine(Along(1, 0), Along(1, 1))) < 0.51);
    WalkTo(Along(1, 0.2f));

    TapNode("Gps");
    Wait(1);
    CHECK_FALSE(InRoundGps::IsEnabled());
    // Still within range, but with the position switched off the plan starts at the tee as it does
    // for a golfer far away.
    CHECK(FindNode("StartPoint"));
    CHECK(std::abs(NumberIn("ToGreen") - Haversine(Along(1, 0), Along(1, 1))) < 0.51);

    PressBack(); // Score entry stays open for the whole round.
    // Gives the receiver time to stop, which it must do although score entry is still open.
    Wait(3);
    CHECK(Phone<Device::SimulatedLocation>().Status() == Device::LocationStatus::Stopped);
}

TEST_CASE_FIXTURE(HoleMapTest, "The camera goes back to the whole hole when the position is gone")
{
    Play();
    WalkTo(Along(1, 0.6f));
    OpenMap();
    PressBack();
    OpenMap(); // Now the way from the golfer to the green fills it.
    CHECK(FindNode("UserPoint"));
    int moves = 0;
    auto const counting = MapManager::Instance().OnPositionChange.Add([&] { ++moves; });
    Phone<Device::SimulatedLocation>().SwitchOff();
    CHECK(WaitUntil([&] { return !FindNode("UserPoint"); }));
    Wait(1);
    // A new position leaves the camera alone, but losing it has to move the camera, which was
    // fitted to the rest of the hole.
    CHECK(moves > 0);
}

TEST_CASE_FIXTURE(HoleMapTest, "A golfer who stands still sees the distance to the green in a round that is resumed")
{
    InRoundGps::SetEnabled(true); // Before this start of the application.
    WalkTo(Along(1, 0.6f));
    // No walk follows in this test, so the distance has to come from the position the golfer
    // already has.
    auto const showsRest = [&](std::string_view label) {
        Wait(3);
        return std::abs(NumberIn(label) - Haversine(Along(1, 0.6f), Along(1, 1))) < 0.51;
    };
    Play();
    CHECK(showsRest("Head/Large/Distance"));

    auto const round = std::to_string(GameSession::GameManager::CurrentRoundId());
    // Both ways back into the round are tried: score entry and the map itself.
    for (auto const& [route, label] : {std::pair{"/enterscore/", "Head/Large/Distance"}, {"/gps/", "ToGreen"}}) {
        Open("/leaderboards/" + round);
        Wait(3);
        // Proves that the receiver was off in between, so the screen opened next has to start it
        // again.
        REQUIRE(Phone<Device::SimulatedLocation>().Status() == Device::LocationStatus::Stopped);
        Open(route + round);
        CHECK(showsRest(label));
    }
}

TEST_CASE_FIXTURE(HoleMapTest, "The open map follows its round to another course")
{
    Play();
    OpenMap();
    // Taken before FindCourse replaces Course, because Along reads whichever course is held there.
    auto const former = Along(1, 1);
    FindCourse(Course->CourseId + 1);
    REQUIRE(!GameSession::GameManager::Current()->SetCourse(GameSession::GameManager::CurrentRound(), Course));
    Wait(2);
    // If both greens lay at the same place, the check below would pass on a map that never
    // changed.
    REQUIRE(Along(1, 1) != former);
    CHECK((FindNode("EndPoint")->WorldPosition() - OnScreen(Along(1, 1))).Length() < 1);
}

TEST_CASE_FIXTURE(HoleMapTest, "A dragged point stays while the golfer walks, and is forgotten with its hole")
{
    // The plan of a par five has two points to drag, DragPoint and SecondPoint.
    int const hole = FirstParFive(*Course);
    Play();
    GameSession::GameManager::SetCurrentHole(hole);
    WalkTo(Along(hole, 0));
    OpenMap();
    auto const isAt = [&](std::string_view point, Vec2 pixel) {
        return (FindNode(point)->WorldPosition() - pixel).Length() < 3;
    };
    CHECK_FALSE(FindNode("Reset"));
    auto const straight = NumberIn("Distance/Value");

    auto const target = OnScreen(Along(hole, 0.3f)) + Vec2{150, 0};
    Drag(FindNode("DragPoint")->WorldPosition(), target);
    // Read after the first drag, so that a shift of the second point caused by that drag is
    // already counted in.
    auto const second = FindNode("SecondPoint")->WorldPosition() - Vec2{200, 0};
    Drag(FindNode("SecondPoint")->WorldPosition(), second);
    CHECK(NumberIn("Distance/Value") > straight + 20);
    CHECK(FindNode("Reset"));
    WalkTo(Along(hole, 0.1f));
    // The same pixels still hold after the walk because a new position doesn't move the camera.
    CHECK(isAt("DragPoint", target));
    CHECK(isAt("SecondPoint", second));

    // Leaving the hole and coming back must end in the same state as a reset, so the checks after
    // the subcases serve both.
    SUBCASE("at another hole")
    {
        TapNode("NextHole");
        CHECK(CurrentHole() == hole + 1);
        TapNode("PreviousHole");
    }
    SUBCASE("at a reset") { TapNode("Reset"); }
    Wait(1);
    CHECK_FALSE(FindNode("Reset"));
    // The golfer stands at 0.1, so nine tenths of the hole are left, and the middle of that is 0.1
    // + 0.9 / 2 = 0.55.
    CHECK(isAt("DragPoint", OnScreen(Along(hole, 0.55f))));
    CHECK(std::abs(NumberIn("Distance/Value") - 0.9 * straight) < 2);
}

TEST_CASE_FIXTURE(HoleMapTest, "The circles bring the green close, and go with the hole, which wraps around")
{
    FindCourse(1289); // In Australia, where the same zoom shows more land than in Sweden.
    Play();
    OpenMap();
    TapNode("GreenCircles");
    Wait(1);
    CHECK(TextOf("Circles/Far") == "30");
    // The green has to end up in the middle of the frame, give or take three pixels.
    CHECK((OnScreen(Along(1, 1)) - FindNode("Frame")->WorldRect().Center()).Length() < 3);
    // Going back from hole 1 leads to hole 18, and the circles mustn't come along.
    TapNode("PreviousHole");
    CHECK(Sees("Hole 18 | Par"));
    CHECK_FALSE(FindNode("Circles"));
}

TEST_CASE_FIXTURE(
    HoleMapTest, "A change of the game leads to the first hole without a score, once the measuring is over")
{
    Play();
    WalkTo(Along(1, 0.5f));
    OpenMap();
    Tap("Measure shot");
    EnterScore(1);
    // The score makes hole 2 the first one without a score, but the jump waits while the measuring
    // is open.
    CHECK(Shows("Hole 1 | Par"));
    Tap("icon:close");
    CHECK(Sees("Hole 2 | Par"));
    CHECK(InRoundGps::IsEnabled());

    // A shot on a finished hole starts at its tee, wherever the golfer is.
    TapNode("PreviousHole");
    Tap("Measure shot");
    Tap("Start measuring");
    Wait(1);
    CHECK_FALSE(InRoundGps::IsEnabled());
    // The way runs from the tee to the middle of the hole, although the golfer stands at that
    // middle and not at the tee.
    CHECK(std::abs(NumberIn("Measured/Value") - Haversine(Along(1, 0), Along(1, 0.5f))) < 1);
}

TEST_CASE_FIXTURE(HoleMapTest, "Without the permission the map says so and switches the position off")
{
    Device::StandIn<Device::SimulatedPermission> permission;
    permission->Denied = {Device::Permission::Location};
    // Switched on beforehand, so that the last check shows the map turning it off.
    InRoundGps::SetEnabled(true);
    Play();
    WalkTo(Along(1, 0.5f));
    OpenMap();
    CHECK(Canvas()->FindDeep("PermissionMissingOverlay"));
    CHECK_FALSE(InRoundGps::IsEnabled());
}

TEST_CASE_FIXTURE(HoleMapTest, "A hole without positions has no map, and a round without GPS no distances")
{
    Play();
    // The list counts from 0, so this is hole 1, the one Play makes current. The change is made in
    // the game's own course, not in the fixture's.
    GameSession::GameManager::Current()->GetCourseById(Course->CourseId)->Holes[0].FairwayGps.reset();
    auto const round = GameSession::GameManager::CurrentRound();
    // Remembers the route of score entry, to see later that the map didn't open over it.
    auto const entry = OpenRoute();
    Open("/gps/" + std::to_string(round->Id()));
    Wait(1);
    CHECK(TextOf("Distance/Value") == "-");
    CHECK_FALSE(FindNode("Plan"));
    PressBack();
    Tap("No GPS");
    CHECK(Sees("Course doesn't have GPS coordinates"));
    PressBack();

    GameSession::GameManager::CurrentRound()->GenericConfig.DisableGPS = true;
    // Hole 2 keeps its positions, so what closes the map now is the setting of the round and not
    // the hole.
    GameSession::GameManager::SetCurrentHole(2);
    Open("/gps/" + std::to_string(round->Id()));
    Settle();
    CHECK(OpenRoute() == entry);
    CHECK(TextOf("Head/Large/Distance") == "-");
}

TEST_CASE_FIXTURE(HoleMapTest, "A new golfer is shown the map's button, and then its target, once")
{
    // Both triggers have to be set before the round opens, since the first hint belongs to score
    // entry.
    for (auto const trigger : {Shell::TriggerKeys::GameGPSButton, Shell::TriggerKeys::GameGPSMap})
        Shell::TriggersAPI::SetDeveloperTrigger(trigger);
    Play();
    REQUIRE(Sees("Open the map"));
    Wait(1);
    Tap(FindNode("GpsOff")->WorldRect().Center());
    REQUIRE(Sees("Drag the target"));
    // The map can't be moved while the hint is up, and the button that closes the hint gives
    // control back.
    CHECK_FALSE(MapManager::Instance().Control().AllowUserControl);
    Step(2);
    auto const green = MapManager::Instance().ShotPlanner().EndPoint()->WorldPosition();
    // The hint marks the green with a node of its own, which has to cover the end of the plan on
    // the screen.
    CHECK(FindNode("GreenMark")->WorldRect().Contains(green));
    Tap("Got it");
    CHECK(Gone("Drag the target"));
    CHECK(MapManager::Instance().Control().AllowUserControl);
    // The trigger is used up, which keeps the hint from showing a second time.
    CHECK_FALSE(Shell::TriggersAPI::HasTrigger(Shell::TriggerKeys::GameGPSMap));
}

TEST_CASE_FIXTURE(HoleMapTest, "The map of a course steps through its holes, and says why the course can't be fetched")
{
    Open("/courses/gpsview/" + std::to_string(Course->CourseId));
    REQUIRE(Sees("Hole 1 | Par"));
    TapNode("PreviousHole");
    Wait(1);
    CHECK(Shows("Hole 18 | Par"));
    CHECK(std::abs(NumberIn("Distance/Value") - Haversine(Along(18, 0), Along(18, 1))) < 0.6);
    TapNode("NoteButton");
    CHECK(Sees("Done"));
    CHECK(TextOf("NoteTitle") == "Hole 18 | Par " + std::to_string(Course->GetHole(18).Par));
    PressBack();
    PressBack();

    Server.Fail("GET course/1200");
    Open("/courses/gpsview/1200");
    Settle();
    CHECK(Shows("Our server has a problem"));
    // A failed fetch mustn't leave the satellite map active behind the message.
    CHECK_FALSE(MapManager::Instance().CheckIfMapIsActive(MapTypes::Satellite));
}

TEST_CASE_FIXTURE(
    HoleMapTest, "Tiles come when the network does, coarser ones stand in, and a hole seen once needs none")
{
    auto const route = "/courses/gpsview/" + std::to_string(Course->CourseId);
    // A tile drawn with its whole picture has one corner at {0, 0} in the texture, while a piece
    // cut from the inside of a coarser picture has none. The count matches the visible tiles once
    // none of them needs such a piece.
    auto const finestTiles = [] {
        return std::ranges::count(TilesOfMap().GetMesh(1).Vertices, Vec2{0, 0}, &Stage::Vertex::Uv);
    };
    auto const visibleTiles = [] { return std::ssize(MapManager::Instance().Map().Viewport().VisibleTiles()); };
    Open(route);
    CHECK(Sees("The map can't be loaded"));
    // Y grows upwards, so the message stands wholly above the end of the hole.
    CHECK(FindNode("Unavailable")->WorldRect().Min().Y > FindNode("EndPoint")->WorldRect().Max().Y);
    RestoreTiles();
    CHECK(Gone("The map can't be loaded"));
    REQUIRE(WaitUntil([&] { return finestTiles() == visibleTiles() && !TilesOfMap().IsLoading(); }));

    // With the server gone before the restart, course and tiles can only come from what the device
    // has kept.
    Server.Disconnect();
    Restart();
    Open(route);
    REQUIRE(Sees("Hole 1 | Par"));
    Wait(1);
    REQUIRE(WaitUntil([&] { return !TilesOfMap().IsLoading(); }));
    CHECK(finestTiles() == visibleTiles());

    // Zoom 20 asks for tiles that weren't loaded before, so coarser ones must fill in.
    MapManager::Instance().Control().ZoomOnPoint(Along(1, 0.5f), 20);
    Step();
    CHECK(finestTiles() < visibleTiles());
    // Four vertices for each visible tile mean that no gap is left: 12 tiles would make 48.
    CHECK(std::ssize(TilesOfMap().GetMesh(1).Vertices) == 4 * visibleTiles());
}

TEST_CASE_FIXTURE(HoleMapTest, "The address of the tiles is a setting")
{
    Server.SetSetting("settings", "Map_SatelliteTiles", "elsewhere/{z}-{y}-{x}.png");
    // The application starts again with the new setting before the map is shown.
    Restart();
    Settle();
    MapManager::Instance().ShowMap(MapTypes::Satellite, {.Target = {100, 40}, .Zoom = 4});
    // Zoom 4 has 16 tiles a side. Longitude 100 gives (100 + 180) / 360 * 16 = 12.4, so x is 12,
    // and latitude 40 gives about 6.06 in the Mercator projection, so y is 6. The address puts y
    // before x.
    CHECK(WaitUntil([&] { return Server.Count("GET elsewhere/4-6-12.png") > 0; }));
}
