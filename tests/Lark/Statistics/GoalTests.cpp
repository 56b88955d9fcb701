/*
 * Follows a handicap goal from the suggestion through saving and changing to the celebration, and
 * checks the statistics that are judged by it. Begin resets the goal on the server, the handicap
 * on the phone and the open tab, so a test may call it again for a fresh start. Handicaps are
 * stored with the sign turned: what the golfer reads as 18 is -18 in the goal and in the signed-in
 * user.
 */
#include "Lark/Statistics/StatisticsTest.h"

#include "Backend/Database.h"
#include "Lark/Base/Happenings.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Model/HandicapGoal.h"
#include "Lark/Statistics/Services/MilestoneAPI.h"

using namespace Lark;
using namespace Lark::Statistics;

namespace {

struct GoalTest : StatisticsTest {
    // Takes the place of the golfer's goal. Handicaps are as the golfer reads them.
    void Begin(double hcp, std::optional<std::pair<double, double>> startAndTarget)
    {
        Server.Db().Execute("DELETE FROM Goals");
        if (startAndTarget) {
            // The pair {18, 10} is sent as -18 and -10. The outer braces are doubled because the
            // text is a format.
            Server.Send("nora.lindqvist", "POST 3/user/me/milestones?type=HCP_GOAL",
                Format::Text(R"({{"StartProgress":{0},"CustomTargetValue":{1}}})", -startAndTarget->first,
                    -startAndTarget->second));
        }
        Shell::SignedInUser()->Hcp = float(-hcp);
        // The result isn't used; the call is there for its forced refresh, which fetches the goal
        // just set before the tab opens.
        Stored();
        OpenTab("goals");
    }

    UserMilestonePtr Stored()
    {
        return Await(
            Services::Need<MilestoneAPI>().GetUserMilestone(Me, MilestoneTypes::HcpGoal, /*forceRefresh=*/true))
            .Value();
    }

    void SlideToEnd()
    {
        // Two units inside the left edge, where the lowest handicap of the slider lies.
        Tap({float(FindNode("GoalSlider/Track")->WorldRect().X + 2),
            FindNode("GoalSlider/Track")->WorldRect().Center().Y});
    }
};

}

TEST_CASE("A goal's progress is the share of the way from its start to its target")
{
    struct Case {
        float Start, Target, Hcp, Progress;
    };
    // Progress is (hcp - start) / (target - start): from -18 to -10, a handicap of -14 gives 4 / 8
    // = 0.5 and -22 gives -4 / 8 = -0.5. If start and target are equal there is no way to divide
    // by, and the result is 1 when the target is reached and 0 when it isn't.
    for (auto const [start, target, hcp, progress] : {Case{-18, -10, -14, 0.5f}, {-18, -10, -22, -0.5f},
             {-10, -18, -12, 0.25f}, {-10, -10, -10, 1}, {-10, -10, -11, 0}})
        CHECK(HandicapGoal::Progress({.StartProgress = start, .CustomTargetValue = target}, hcp) == progress);
}

TEST_CASE_FIXTURE(GoalTest, "A first goal is suggested, explained and saved, also after a failure")
{
    Begin(18, {});
    // The suggestion is four fifths of the handicap: 18 gives 14.4, and in the tests below 50
    // gives 40.0 and 9.5 gives 7.6.
    CHECK(Read("GoalSlider/Target") == "14.4");
    SlideToEnd();
    CHECK(Read("GoalSlider/Target") == "2.6");
    Tap("Next");
    CHECK(Read("ScoringAverage/Value") == "77.7");

    // The chosen target has to outlive the failure, since after OK it is saved again without being
    // chosen anew.
    Server.Fail("POST milestones");
    Tap("Save goal");
    Tap("OK");
    Server.Restore();
    Tap("Save goal");
    CHECK(Read("Percent") == "0%");
    CHECK(Stored()->CustomTargetValue == -2.6f);
    CHECK(Stored()->StartProgress == -18);
}

TEST_CASE_FIXTURE(GoalTest, "The slider starts at a goal that lies outside its former range")
{
    // The slider is first shown for a low handicap, so that the goal of the second call lies
    // outside the range it had.
    Begin(2, {});
    Begin(50, {});
    CHECK(Read("GoalSlider/Target") == "40.0");
}

TEST_CASE_FIXTURE(GoalTest, "Not now keeps nothing of a changed goal")
{
    Begin(14, {{18, 10}});
    // The handicap has gone 4 of the 8 from 18 to 10.
    CHECK(Read("Percent") == "50%");
    Tap("icon:settings");
    TapNode("GoalField");
    CHECK(Read("GoalSlider/Target") == "10.0");
    SlideToEnd();
    Tap("Next");
    Tap("Not now");
    Tap("icon:settings");
    CHECK(Read("GoalField/Value") == "10.0");

    TapNode("StartField");
    Settle();
    Type("26");
    PressReturn();
    // With 26 as the start, 12 of 16 are done. The target stays at 10, as the one picked on the
    // slider was dropped.
    CHECK(Read("Percent") == "75%");
    CHECK(Stored()->CustomTargetValue == -10);
}

TEST_CASE_FIXTURE(GoalTest, "The home page follows a goal that is chosen on another device")
{
    Begin(14, {{18, 10}});
    PressBack();
    REQUIRE(Sees("Goal 10.0"));
    // This goes to the server past the phone, as from another device. The phone learns of it by
    // the report that follows.
    Server.Send("nora.lindqvist", "POST 3/user/me/milestones?type=HCP_GOAL",
        R"({"StartProgress":-18,"CustomTargetValue":-12})");
    Happenings::Report(Happening::Goal);
    CHECK(Sees("Goal 12.0"));
}

TEST_CASE_FIXTURE(GoalTest, "A goal that is reached is celebrated once, even if that can't be saved")
{
    bool isSaved = true;
    SUBCASE("Saved") {}
    SUBCASE("Not saved")
    {
        isSaved = false;
        // This has to fail before Begin, because opening the tab already celebrates the goal.
        Server.Fail("PUT usermilestone/*");
    }
    Begin(9.5, {{18, 10}});
    CHECK(Shows("You have reached your goal!"));
    CHECK(Shows("a single day"));
    Tap("Close");
    // From 18 to 9.5 are 8.5 of the 8 needed, which would be 106 %, but the display ends at 100.
    CHECK(Read("Percent") == "100%");
    CHECK_FALSE(Shows("You have reached your goal!"));
    CHECK(Stored()->IsCompleted() == isSaved);

    Tap("Set a new goal");
    CHECK(Read("GoalSlider/Target") == "7.6");
}

TEST_CASE_FIXTURE(GoalTest, "Statistics are strengths or weaknesses by the norms of the goal")
{
    // A handicap of 10 averages 85.5 strokes, 52 % of fairways and 32 putts.
    SetOverall(Me, R"("RoundsPlayed":5,"StrokesPerRound":88,"FairwayHitRate":0.6,"PuttsPerRound":31)");
    Begin(14, {{18, 10}});
    // Fairways with 60 % against 52 and putts with 31 against 32 are the two strengths; 88 strokes
    // against 85.5 are the weakness.
    CHECK(FindNode("Strong")->ChildCount() == 2);
    CHECK(Read("Weak/Title") == "Scoring average");
    CHECK(FindNode("Strengths")->FindDeep("NoValue")->ChildCount() == 3);

    Tap("Last 5");
    Tap("Since the goal");
    Settle();
    CHECK(Server.Last("GET stats").Query.find("date_min") != std::string::npos);

    Tap("HCP groups");
    CHECK(Read("AverageScore/Average") == "85.5");
    // The markers lie to the left of the middle for a figure worse than the norm and to the right
    // for a better one.
    CHECK(FindNode("AverageScore/Marker")->WorldRect().Center().X < 540);
    CHECK(FindNode("Norms/Fairways/Marker")->WorldRect().Center().X > 540);
}

TEST_CASE_FIXTURE(GoalTest, "An earlier season can be held against the norms of the goal")
{
    Server.Replace(Format::Text("GET user/{0}/stats", Me), R"([{"Type":"all"},{"Type":"season","Group":"2019"}])");
    StatsAPI::Clear();
    Begin(14, {{18, 10}});
    Tap("HCP groups");
    Settle();
    Tap("Last 5");
    Tap("2019");
    CHECK(Read("Range/Choice") == "2019");
    auto const query = Server.Last("GET stats").Query;
    // The season is sent as a range of dates, from its first day to the first day of the next
    // year.
    CHECK(query.find("2019-01-01") != std::string::npos);
    CHECK(query.find("2020-01-01") != std::string::npos);
}
