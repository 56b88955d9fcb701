/*
 * These tests walk through the course screens as a golfer would, by routes, taps and typing,
 * against a test server whose answers can be replaced, failed, held back or cut off. They read
 * what is on the screen, and at times count requests or ask the services for their state. Settle,
 * Reach and Sees come between an action and its outcome where a screen or an answer needs time.
 * Holding an answer back is how the tests put replies in an awkward order or catch a screen before
 * its reply.
 */
#include "Backend/Database.h"
#include "Lark/Courses/CourseScreenTest.h"
#include "Lark/Courses/Screens/CourseCell.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Maps/Screens/MapManager.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/Controls/Control.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Courses;
using Maps::MapManager;

TEST_CASE_FIXTURE(
    CourseScreenTest, "A course that was found and bookmarked waits on the bucket list until it is played")
{
    auto const course = Find(Unplayed);
    // The marks are deleted behind the app's back, so the forced fetch is needed for its own copy
    // to be empty too.
    Server.Db().Execute("DELETE FROM CourseMarks");
    REQUIRE_FALSE(Await(UserCoursesAPI::FetchTaggedCourses(UserId, /*force=*/true)).HasError());
    Visit("/courses");
    Tap("Find a course");
    Reach("/courselist");
    TapNode("SearchButton");
    Type("1200");
    // Gives the search time to take up the typed text before a result is tapped. A course can be
    // found by its number, as here.
    Wait(0.5f);
    Tap(course->CourseName + ", ");
    Reach("/courses/show/1200");
    CHECK(Sees("No rounds here yet"));
    CHECK(Shows("M SI"));
    Tap("icon:bookmark_border");
    Settle();

    PressBack();
    Reach("/courselist");
    CHECK(Shows(course->CourseName + ", ")); // The search is kept.
    PressBack();
    Tap("Bucket list");
    Reach("/bucketlist");
    CHECK(Shows(course->ClubName));
    // The check mark belongs to a played course, so it is absent until the menu marks it as such.
    CHECK_FALSE(Shows("icon:check_circle"));
    Tap("icon:more_vert");
    Tap("Mark as played");
    CHECK(Sees("icon:check_circle"));
    Settle();
    Tap("icon:more_vert");
    Tap("Remove from bucket list");
    // It was the only course, so removing it leaves the text of the empty list.
    CHECK(Sees("Where do you want to play?"));
}

TEST_CASE_FIXTURE(CourseScreenTest, "The course list follows the chosen country, and lists another golfer's courses")
{
    Visit("/courselist");
    Tap("All countries");
    TapNode("SearchPlace/Search");
    Type("Denm");
    Tap("Denmark");
    Reach("/courselist");
    CHECK(Shows(", Denmark"));
    CHECK_FALSE(Shows(", Sweden"));

    auto const henrik = std::to_string(Server.UserId("henrik.sandell"));
    Visit("/courselist/played/" + henrik);
    CHECK(Server.Count("GET user/" + henrik + "/courses") == 1);
    CHECK(Shows("Played ("));
    // The choice of Denmark doesn't carry over to another golfer's list.
    CHECK(Shows("All countries"));
}

TEST_CASE_FIXTURE(CourseScreenTest, "The search takes the place of the hint about the position, and goes with its text")
{
    Visit("/courselist");
    CHECK(Sees("Turn on location"));
    CHECK_FALSE(FindNode("Search"));
    TapNode("SearchButton");
    Type("nowhere");
    CHECK(Sees("No courses"));
    CHECK(Gone("Turn on location"));

    // A second tap on the button closes the search and drops its text, so the message about no
    // courses goes and the hint comes back.
    TapNode("SearchButton");
    CHECK(Gone("No courses"));
    Settle();
    CHECK(Shows("Turn on location"));
    // The hint made room for the search, so its height shows that it has opened fully again.
    CHECK(FindNode("GpsHint")->Height() == 136);

    Tap("Turn on location");
    CHECK(Sees("Location is switched off"));
}

TEST_CASE_FIXTURE(CourseScreenTest, "An empty list of played courses says whose it is, and has no search")
{
    Server.Replace("GET user/*/courses", "[]");
    Visit("/courselist/played/" + std::to_string(Server.UserId("henrik.sandell")));
    CHECK(Shows("This golfer has not played"));
    // There is nothing to search in, so the button is missing; the general list below has it.
    CHECK_FALSE(FindNode("SearchButton"));
    Visit("/courselist");
    CHECK(FindNode("SearchButton"));
}

TEST_CASE_FIXTURE(CourseScreenTest, "The picker can begin with given courses, or with those that a golfer has played")
{
    // The last part of the route is the key under which the picker finds its courses, so they must
    // be in the cache before the visit.
    Storage::MemoryCache::Set("given", std::vector{Find(Unplayed)});
    Visit("/selectcourse/given");
    CHECK(Shows(Find(Unplayed)->ClubName));
    CHECK(Canvas()->GetComponentsInChildren<CourseCell>().size() == 1);
    TapNode("SearchButton");
    // The search isn't bound to the given courses: 1100 is not among them.
    Type("1100");
    CHECK(Sees(Find(1100)->ClubName));

    auto const henrik = std::to_string(Server.UserId("henrik.sandell"));
    Visit("/selectcourse/profile/" + henrik);
    CHECK(Shows("Sweden ("));
    CHECK(Server.Count("GET user/" + henrik + "/courses") == 1);
}

TEST_CASE_FIXTURE(CourseScreenTest, "A bookmark shows at once, and goes when the server refuses it")
{
    Visit("/courses/show/1200");
    Server.Fail("PUT tag/wished");
    Tap("icon:bookmark_border");
    Settle();
    CHECK(Server.Count("PUT tag/wished") == 1);
    // The refusal is told in a dialog, which has to be closed before the bookmark can be seen
    // empty again.
    Tap("OK");
    CHECK(Sees("icon:bookmark_border"));

    // With the answer held back, the filled bookmark can't be due to the server's reply.
    Server.Hold("PUT tag/wished");
    Tap("icon:bookmark_border");
    CHECK(Sees("icon:bookmark"));
}

TEST_CASE_FIXTURE(CourseScreenTest, "The map's panel shows the course tapped last, and back closes it before the map")
{
    Visit("/coursemap");
    auto& markers = MapManager::Instance().MarkerGenerator();
    // The course tapped first is answered last. Its late answer must not replace the one that was
    // tapped after it.
    Server.Hold("GET course/1100");
    markers.OnCourseSelected(1100);
    markers.OnCourseSelected(Unplayed);
    Settle();
    Server.Release("GET course/1100");
    Settle();
    CHECK(Shows(Find(Unplayed)->ClubName));

    Tap("Add to bucket list");
    Settle();
    CHECK(Shows("Bucket listed"));
    CHECK(UserCoursesAPI::IsTaggedWished(Unplayed));

    // The first step back takes away only the panel, and the route stays. The second leaves the
    // map, which must then no longer be active.
    Tap("icon:arrow_back");
    CHECK(Gone("Bucket listed"));
    CHECK(OpenRoute() == "/coursemap");
    Tap("icon:arrow_back");
    Reach("/landingpage");
    CHECK_FALSE(MapManager::Instance().CheckIfMapIsActive(Maps::MapTypes::Terrain));
}

TEST_CASE_FIXTURE(CourseScreenTest, "A tap on the map says why a course can't be shown")
{
    Visit("/coursemap");
    auto& markers = MapManager::Instance().MarkerGenerator();
    // With no connection neither a single marker nor a cluster can fetch its course, and both ways
    // must say so.
    Server.Disconnect();
    markers.OnCourseSelected(1100);
    CHECK(Sees("No connection"));
    Tap("OK");
    markers.OnMultiCourseSelected({1100, Unplayed});
    CHECK(Sees("No connection"));
}

TEST_CASE_FIXTURE(CourseScreenTest, "Taps on a cluster step through its courses only at the deepest zoom")
{
    Visit("/coursemap");
    auto& host = MapManager::Instance();
    std::vector<int64_t> const cluster{1100, Unplayed};
    struct Step {
        float Zoom;
        int64_t Shown;
    };
    // At zoom 20 each tap goes one further and round: 1100, the unplayed course, 1100. The next
    // would be the unplayed one again, but at 19 the tap shows 1100.
    for (auto const step : {Step{20, 1100}, {20, Unplayed}, {20, 1100}, {19, 1100}}) {
        auto viewport = host.Map().Viewport();
        viewport.Zoom = step.Zoom;
        host.Map().SetViewport(viewport);
        host.MarkerGenerator().OnMultiCourseSelected(cluster);
        Settle();
        CHECK(Shows(Find(step.Shown)->ClubName));
    }
}

TEST_CASE_FIXTURE(CourseScreenTest, "A course that can't be fetched says why, but not on another screen")
{
    for (std::string const route : {"/courses/show/", "/courses/scorecard/id/"}) {
        CAPTURE(route);
        // The screen is left while its request is still open. The failure then arrives on the
        // bucket list, where it must neither change the route nor show up.
        Server.Hold("GET course/99");
        Visit(route + "99");
        if (route == "/courses/show/") {
            // The button can be used before the course is there, and then gives an error. Its
            // click is raised directly, without a tap.
            Canvas()->FindDeep("HoleByHole")->GetComponent<Stage::Button>()->OnClick();
            CHECK(Sees("Error occurred."));
            Tap("OK");
        }
        Visit("/bucketlist");
        Server.Release("GET course/99");
        Settle();
        CHECK(OpenRoute() == "/bucketlist");

        // This time the answer isn't held, so the reason shows on the screen that asked, and back
        // leads to the bucket list.
        Visit(route + "99");
        CHECK(Sees("It may have been deleted"));
        PressBack();
        CHECK(WaitUntil([] { return OpenRoute() == "/bucketlist"; }));
    }
}

TEST_CASE_FIXTURE(
    CourseScreenTest, "The page of a played course has the rounds, and without them doesn't say that there are none")
{
    // Takes the first course of the first entry that is left when only the played ones are kept;
    // an empty list would end the test here.
    auto const played = UserCoursesAPI::GetPlayedOnly(Await(UserCoursesAPI::FetchTaggedCourses(UserId)).Value());
    auto const id = std::to_string(played.at(0)->Courses.at(0)->CourseId);
    Visit("/courses/show/" + id);
    CHECK(Shows("Best score on each hole"));
    Drag({540, 1000}, {540, 1900});
    CHECK(Sees("My rounds"));

    // Leaves the page so that the next visit asks for the rounds anew, now with a failure.
    Visit("/courses");
    Server.Fail("GET course/*/rounds");
    Visit("/courses/show/" + id);
    CHECK(Shows("M SI"));
    // Rounds that couldn't be fetched are not the same as none, so the page must not claim that
    // there are none.
    CHECK_FALSE(Shows("No rounds here yet"));
    Tap("Scorecard");
    Reach("/courses/scorecard/id/" + id);
    // The expected slope is read from the course itself, so the check doesn't depend on a number
    // in the test data.
    auto const tee = Await(Services::Need<CourseAPI>().FetchById(std::stoll(id))).Value()->Scorecard->Teeboxes.at(0);
    CHECK(Shows(" / " + std::to_string(tee.SlopeMen)));
}

TEST_CASE_FIXTURE(CourseScreenTest, "A link to a course's reviews can be left again")
{
    Visit("/courses/show/1001/reviews");
    Reach("/courses/1001/reviews/courseview");
    // The link puts the course's page beneath the reviews, so back leads there and not out of the
    // courses.
    PressBack();
    CHECK(Sees("Directions"));
}

TEST_CASE_FIXTURE(CourseScreenTest, "A club's profile has its courses, and a rating that has failed is empty")
{
    // One rating is fixed and the other fails, so that the two rows can be told apart: the first
    // has its count, and the second is left empty rather than showing a zero or the first one's
    // number.
    Server.Replace("GET course/1001/reviewaggregate", R"({"Overall":3.0,"ReviewCount":712})");
    Server.Fail("GET course/1002/reviewaggregate");
    Visit("/profile/" + std::to_string(Server.UserId("harbour.golfweek")));
    Drag({540, 300}, {540, 1700});
    Settle();
    CHECK(Shows("Holes   Par " + Find(1001)->Par));
    auto const rows = FindNode("ReviewRows");
    REQUIRE(rows->Children().size() == 2);
    CHECK(rows->Child(0)->Find("Count")->GetComponent<Stage::Label>()->Text() == "712");
    CHECK(rows->Child(1)->Find("Count")->GetComponent<Stage::Label>()->Text().empty());
}
