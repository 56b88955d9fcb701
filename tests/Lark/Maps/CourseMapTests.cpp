/*
 * Drives the course map with a test server behind it and reads the markers back from the shared
 * MapManager. The fixture signs in, waits for the course list and opens the route before it looks
 * for the view, because the view is found on the canvas only once its screen is there. Filters go
 * in through the view, while the bubble and pin test hands courses of its own to the marker
 * generator and listens to its events. Time has to pass between a change and the check on it,
 * hence the waits.
 */
#include "Lark/Maps/Screens/CourseMapView.h"

#include <set>

#include "Lark/AppTest.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Maps/Screens/CustomGPSMarker.h"
#include "Lark/Maps/Screens/MapManager.h"

using namespace Lark;
using namespace Lark::Maps;

namespace {

struct CourseMapTest : Testing::AppTest {
    CourseMapView* Types = nullptr;

    CourseMapTest()
    {
        SignIn();
        // The filter test needs courses of several countries, so a short list stops the fixture
        // here and doesn't surface later as a missing country.
        REQUIRE(WaitUntil([] { return Services::Need<Courses::CourseAPI>().GetCourseList().size() > 200; }));
        Server.Disconnect("GET static/tiles/*/*/*/*");
        Open("/coursemap");
        Settle();
        Types = Canvas()->GetComponentInChildren<CourseMapView>();
    }

    static std::vector<CustomGPSMarker*> Visuals()
    {
        return MapManager::Instance().GetNode()->GetComponentsInChildren<CustomGPSMarker>();
    }

    static std::set<std::string> Countries()
    {
        std::set<std::string> countries;
        // A marker can stand for several courses, so the countries come from the ids it holds.
        // Repeated ones collapse in the set, and a map without markers gives an empty set.
        for (auto const visual : Visuals()) {
            for (auto const id : visual->Marker->GetCourses())
                countries.insert(Services::Need<Courses::CourseAPI>().GetById(id)->Country);
        }
        return countries;
    }
};

}

TEST_CASE_FIXTURE(CourseMapTest, "The course map opens on the home country, and follows the search and the type")
{
    Types->FilterCourses("", "");
    Wait(1);
    CHECK(Countries().contains("Sweden"));
    CHECK_FALSE(Countries().contains("Spain"));
    Types->FilterCourses("", "Spain");
    Wait(1);
    CHECK(Countries() == std::set<std::string>{"Spain"});

    Types->FilterCourses("", "");
    REQUIRE(!Await(Courses::UserCoursesAPI::SetTag(1200, Courses::CourseTag::wished)));
    Tap("Bucket list");
    Wait(1);
    // The loop below would pass on an empty map without having checked a single course.
    REQUIRE_FALSE(Visuals().empty());
    for (auto const visual : Visuals()) {
        for (auto const id : visual->Marker->GetCourses())
            CHECK(Courses::UserCoursesAPI::IsTaggedWished(id));
    }
    MapManager::Instance().MarkerGenerator().RemoveAll();
    CHECK(Visuals().empty());
}

TEST_CASE_FIXTURE(Testing::AppTest, "The course map has its pins when the golfer's marks can't be fetched")
{
    // Cut off before the sign-in, so that a request for the marks made during it fails too.
    Server.Disconnect("GET user/*/courses");
    Server.Disconnect("GET static/tiles/*/*/*/*");
    SignIn();
    REQUIRE(WaitUntil([] { return Services::Need<Courses::CourseAPI>().GetCourseList().size() > 200; }));
    Open("/coursemap");
    CHECK(WaitUntil([] { return CourseMapTest::Countries().contains("Sweden"); }));
}

TEST_CASE_FIXTURE(CourseMapTest, "A bubble zooms in and from close up selects its courses; a pin selects its own")
{
    auto& host = MapManager::Instance();
    auto const course = [](int64_t id, float longitude) {
        auto made = std::make_shared<Courses::Course>();
        made->CourseId = id;
        made->Geolocation = {59, longitude};
        return made;
    };
    Server.Hold("GET course/*"); // The server knows none of them.
    std::vector<int64_t> selected;
    int presses = 0;
    // Declared after the variables its handlers write to, so it is destroyed before them.
    Subscriptions events;
    events += host.MarkerGenerator().OnCourseSelected.Add([&](int64_t id) { selected = {id}; });
    events += host.MarkerGenerator().OnMultiCourseSelected.Add([&](auto const& ids) { selected = ids; });
    events += host.Control().OnMapPress.Add([&] { ++presses; });
    // The first two share one point, so no zoom can part them. The third lies a degree to the
    // east, and its id doesn't fit in 32 bits, so a shortened id would show in the checks.
    host.MarkerGenerator().ShowCourses({course(1, 18), course(2, 18), course(5'000'000'000, 19)});

    // Points are written longitude first here, the reverse of the Geolocation above.
    host.Control().ZoomOnPoint({18, 59}, 12);
    TapNode("ClusterBubble");
    Wait(1);
    // The first tap on the bubble goes from zoom 12 to 14 and selects nothing; the second, from
    // close up, selects both courses.
    CHECK(host.Map().Zoom() == 14);
    CHECK(selected.empty());
    TapNode("ClusterBubble");
    CHECK(selected == std::vector<int64_t>{1, 2});
    Tap("OK"); // The server doesn't know them.

    host.Control().ZoomOnPoint({19, 59}, 9);
    TapNode("CoursePin");
    Wait(1);
    CHECK(host.Map().Zoom() == 12);
    CHECK(selected == std::vector<int64_t>{5'000'000'000});
    Tap("OK");
    // Taps on a bubble or a pin mustn't count as presses on the map itself.
    CHECK(presses == 0);
    Tap(Stage::Vec2{200, 500});
    CHECK(presses == 1);

    CHECK(Shows("icon:golf_course"));
    // The event is raised by hand, without a request, so the pin has to change its icon on the
    // event alone.
    Courses::UserCoursesAPI::OnCourseTagged()(5'000'000'000, Courses::CourseTag::wished);
    CHECK(Shows("icon:bookmark"));
}
