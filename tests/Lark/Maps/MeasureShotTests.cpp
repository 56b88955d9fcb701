/*
 * Goes through the measuring of a shot on a hole's map, with simulated position, permissions,
 * gallery and server. The fixture starts a round, walks to the start of hole 1, opens the map and
 * then the measuring; from there a case starts the shot, walks on and finishes, shares or leaves.
 * The distances shown and reported are held against the great-circle distance between the places
 * walked to.
 */
#include "Lark/Maps/HoleMapTest.h"

#include "Backend/Database.h"
#include "Core/Json.h"
#include "Device/Gallery.h"
#include "Device/Permissions.h"
#include "Device/ScreenArea.h"
#include "Lark/Maps/Services/InRoundGps.h"
#include "Lark/Maps/Services/ShotDistanceAPI.h"
#include "Lark/Social/Screens/Posts/PostParts.h"

using namespace Lark;
using namespace Lark::Maps;
using Stage::Vec2;

namespace {

struct MeasureTest : HoleMapTest {
    // Counted beforehand, since the gallery may already hold files; the cases check the
    // difference.
    std::size_t const Photos = Device::Gallery::Get().Files().size();

    MeasureTest()
    {
        Play();
        WalkTo(Along(1, 0));
        OpenMap();
        Tap("Measure shot");
        Wait(1);
    }

    // The start has to be fixed before the walk, because from then on the position moves the end
    // of the shot.
    void MeasureTo(float share)
    {
        Tap("Start measuring");
        WalkTo(Along(1, share));
    }
};

}

TEST_CASE_FIXTURE(
    MeasureTest, "The end of a shot follows the golfer until it is dragged, and its start lies under the marker")
{
    // The map slides under the marker, which changes the place where the shot will start.
    Drag({540, 1300}, {540, 1100}, /*frames=*/40);
    Wait(2);
    auto const start = MapManager::Instance().Control().GetCoords(FindNode("StartSpot")->WorldPosition());
    // Without this distance from the golfer, the check below couldn't tell the marker's place from
    // the golfer's.
    CHECK(Haversine(start, Along(1, 0)) > 20);
    MeasureTo(0.6f);
    CHECK(std::abs(NumberIn("Measured/Value") - Haversine(start, Along(1, 0.6f))) < 1);
    CHECK(Shows("Dr"));
    CHECK_FALSE(Phone<Device::SimulatedScreenArea>().AreSystemBarsShown);

    Drag(OnScreen(Along(1, 0.6f)), OnScreen(Along(1, 0.6f)) + Vec2{0, 300});
    auto const dragged = NumberIn("Measured/Value");
    CHECK(dragged > Haversine(start, Along(1, 0.6f)) + 30);
    // Dragging the end has switched off the position, so the walk that follows must leave the
    // number alone.
    CHECK_FALSE(InRoundGps::IsEnabled());
    WalkTo(Along(1, 0.2f));
    CHECK(NumberIn("Measured/Value") == dragged);

    Tap("icon:close");
    CHECK(Sees("Centre of green"));
    CHECK(Shows("OFF"));
    CHECK_FALSE(FindNode("ShotLine"));
    CHECK(Phone<Device::SimulatedScreenArea>().AreSystemBarsShown);
}

TEST_CASE_FIXTURE(
    MeasureTest, "The end of a shot is measured only while there is a position, and else the golfer's to place")
{
    auto const roughly = [&](Vec2 place) {
        // Latitude comes first here, unlike in a Vec2. An accuracy of 900 metres is too rough to
        // count as a position.
        Phone<Device::SimulatedLocation>().SetPosition({place.Y, place.X, /*HorizontalAccuracy=*/900, 5});
        Wait(2);
    };
    roughly(Along(1, 0));
    Tap("Start measuring");
    Settle();
    // The shot has started, but nothing is measured until a good position arrives.
    CHECK(!FindNode("Measuring"));
    WalkTo(Along(1, 0.6f));
    CHECK(FindNode("Measuring"));
    CHECK(std::abs(NumberIn("Measured/Value") - Haversine(Along(1, 0), Along(1, 0.6f))) < 1);
    roughly(Along(1, 0.8f));
    CHECK(!FindNode("Measuring"));
}

TEST_CASE_FIXTURE(MeasureTest, "A shot that is being measured goes on after a look at another page")
{
    MeasureTo(0.3f);
    Open("/notifications");
    Settle();
    PressBack();
    Settle();
    WalkTo(Along(1, 0.6f));
    // The start must have survived the other page, or the distance would be counted from somewhere
    // else.
    CHECK(std::abs(NumberIn("Measured/Value") - Haversine(Along(1, 0), Along(1, 0.6f))) < 2);

    auto const route = OpenRoute();
    Open("/notifications");
    // Opening the route builds a new page, whereas going back returned to the old one with its
    // shot.
    Open(route); // Anew.
    CHECK(Sees("Measure shot"));
    CHECK(!FindNode("ShotLine"));
}

TEST_CASE_FIXTURE(MeasureTest, "A saved shot goes to the gallery and is reported")
{
    MeasureTo(0.6f);
    Tap("Finish");
    Wait(1);
    auto const picture = FindNode("MeasureShot/Picture");
    CHECK(picture->Height() <= Social::FeedMediaElement::MaxImageHeight);
    // Both ends of the shot must be in the picture and clear of the panel that lies over the map.
    for (auto const point : {OnScreen(Along(1, 0)), OnScreen(Along(1, 0.6f))})
        CHECK((picture->ContainsWorldPoint(point) && !FindNode("SharePanel")->ContainsWorldPoint(point)));
    Tap("Save image");
    REQUIRE(Sees("Saved to your photos"));
    CHECK(Device::Gallery::Get().Files().size() == Photos + 1);

    // Saving the image is enough to send the report; nothing has been shared here.
    auto const report = Json::Read<ShotDistanceData>(Server.Last("POST game/*/measure").Body).Value();
    CHECK(report.Club == "Driver");
    CHECK(report.CourseId == Course->CourseId);
    CHECK(std::abs(report.Distance - Haversine(Along(1, 0), Along(1, 0.6f))) < 1);
    CHECK(Server.Db().SelectInt("SELECT count(*) FROM MeasuredShots WHERE UserId = ? AND Hole = 1", Me) == 1);
}

TEST_CASE_FIXTURE(MeasureTest, "A shot that couldn't be shared stays, and one that was needs no gallery")
{
    Device::StandIn<Device::SimulatedPermission> permission;
    permission->Denied = {Device::Permission::GalleryWrite};
    MeasureTo(0.6f);
    Tap("Finish");
    // Read while the result is on the screen, to look for it in the post later.
    auto const distance = TextOf("Result/Value");

    Server.Fail();
    Tap("Share");
    REQUIRE(Sees("Your shot wasn't shared"));
    PressBack();
    // A post that failed must not leave a report behind.
    CHECK(Server.Count("POST game/*/measure") == 0);

    Server.Restore();
    Server.Disconnect(Tiles);
    Tap("Share");
    REQUIRE(WaitUntil([&] { return Server.Count("POST game/*/measure") == 1; }));
    CHECK(Server.Db().Exists("SELECT 1 FROM Posts WHERE instr(Body, ?)", distance + " metres, Hole 1"));
    // The permission is still denied, so sharing must have done without the gallery.
    CHECK(Device::Gallery::Get().Files().size() == Photos);
}
