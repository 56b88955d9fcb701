/*
 * Puts the panel of hole statistics on the canvas by itself and checks what it makes of the
 * server's answers. Init gives the panel its course, and UpdateHole moves it to another hole. The
 * tests replace, cut off or hold the answer before Init, then open the panel and read its labels,
 * bars and messages.
 */
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Statistics/Screens/HoleStatsView.h"

#include "Backend/Database.h"
#include "Core/Format.h"
#include "Lark/AppTest.h"
#include "Lark/Base/ServerTime.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Statistics;

namespace {

struct HoleStatsTest : Testing::AppTest {
    int64_t const Me = SignIn();
    // The fields are initialized in the order they are written, and this query needs the id that
    // signing in has given to Me.
    int64_t const PlayedCourse = Server.Db().SelectInt("SELECT MIN(CourseId) FROM PlayedCourses WHERE UserId = ?", Me);
    HoleStatsView& Panel = *Stage::Templates::Instantiate<HoleStatsView>("UI/Statistics/HoleStats", Canvas());

    std::string Figure(std::string const& name)
    {
        return FindNode(name + "/Value")->GetComponent<Stage::Label>()->Text();
    }
};

}

TEST_CASE_FIXTURE(HoleStatsTest, "The panel of a hole shows its best scores, its rank and where the tee shots went")
{
    Server.Replace("GET course/*/stats",
        R"([
        {"Type":"all","Path":"hole/1","HolesPlayed":10,"StrokesLow":3,"ToParPerHole":0.5,"HolesWithSandsToPar":1.25,
            "FairwayEntries":10,"FairwayMissLefts":1,"FairwayHits":6,"FairwayMissRights":3,"FairwayHitToPar":0.25},
        {"Type":"all","Path":"hole/2","HolesPlayed":10,"ToParPerHole":1.5},
        {"Type":"season","Group":"1999","Path":"hole/1","StrokesLow":3},
        {"Type":"season","Group":")"
            + std::to_string(ServerTime::ThisYear()) + R"(","Path":"hole/1","StrokesLow":5}])");
    Panel.Init(PlayedCourse);
    Drag({540, 60}, {540, 400});
    Settle();
    REQUIRE(Panel.Visible());
    // The panel starts at hole 1, whose lowest score of all time is 3. For the season it is 5: the
    // 3 of 1999 belongs to another year and must not be taken.
    CHECK(Figure("Best") == "3");
    CHECK(Figure("SeasonBest") == "5");
    // Holes are ranked from the hardest: hole 2 averages 1.5 over par and hole 1 only 0.5, so hole
    // 1 comes second.
    CHECK(Figure("Rank") == "2");
    CHECK(Figure("WithSand") == "+1.25");
    auto const fairways = Canvas()->FindDeep("FairwaysCard");
    // 6 hits of 10 entries.
    CHECK(fairways->FindDeep("CenterShare")->GetComponent<Stage::Label>()->Text() == "60%");
    CHECK(fairways->FindDeep("WithHit")->Find("Value")->GetComponent<Stage::Label>()->Text() == "+0.25");
    // The bars are as wide as their shares, with 3 misses to the right against 1 to the left.
    CHECK(fairways->FindDeep("RightBar")->Width() == doctest::Approx(3 * fairways->FindDeep("LeftBar")->Width()));

    // The answer above has nothing for hole 3.
    Panel.UpdateHole(3);
    CHECK(Sees("No statistics yet"));
}

TEST_CASE_FIXTURE(HoleStatsTest, "The panel of a hole says why it has failed, and then follows the holes")
{
    Server.Disconnect("GET course/*/stats");
    Panel.Init(PlayedCourse);
    Tap("Hole statistics");
    CHECK(Sees("No connection"));
    Server.Restore();
    Tap("Try again");
    Settle();
    CHECK_FALSE(FindNode("Failed"));
    // std::stoi throws on a text that doesn't begin with a number, so a figure without a value
    // fails the test as well.
    CHECK(std::stoi(Figure("Played")) > 0);

    // Every hole but a par 3 has figures of the fairway.
    auto const course = Await(Services::Need<Courses::CourseAPI>().FetchById(PlayedCourse)).Value();
    auto const fairways = Canvas()->FindDeep("FairwaysCard");
    for (int hole = 1; hole <= 9; ++hole) {
        Panel.UpdateHole(hole);
        bool const isPar3 = course->GetHole(hole).Par == 3;
        CHECK(fairways->FindDeep("Par3")->IsSelfActive() == isPar3);
        CHECK(fairways->FindDeep("Scores")->IsSelfActive() == !isPar3);
    }
}

TEST_CASE_FIXTURE(HoleStatsTest, "A late answer for the former course doesn't show in the panel of a hole")
{
    // Somebody has played this course but the golfer hasn't, so the panel has no figures to show
    // for it.
    auto const newCourse = Server.Db().SelectInt("SELECT MIN(CourseId) FROM PlayedCourses WHERE CourseId NOT IN "
                                                 "(SELECT CourseId FROM PlayedCourses WHERE UserId = ?)",
        Me);
    auto const formerCall = Format::Text("GET course/{0}/stats", PlayedCourse);
    Server.Hold(formerCall);
    Panel.Init(PlayedCourse);
    // These steps let the first request get under way, so that its answer is the one being held
    // when the course changes.
    Step(5);
    Panel.Init(newCourse);
    Tap("Hole statistics");
    CHECK(Sees("No statistics yet"));
    // The former course does have figures. If the panel took this answer, they would replace the
    // message.
    Server.Release(formerCall);
    Settle();
    CHECK(Shows("No statistics yet"));
}
