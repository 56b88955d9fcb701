/*
 * Checks the team standing at the head of a round's leaderboard: its title, points, projection and
 * the mark of the leader. The fixture opens the board by the id of the round and reads labels by
 * node name. The answer to the result request is the server's own, a failure, or JSON built from
 * given scores.
 */
#include "Lark/Tournaments/EventTest.h"

#include "Stage/Node.h"
#include "Stage/Text/Label.h"

using namespace Lark;

namespace {

struct StandingTest : Tournaments::EventTest {
    // A node that is absent reads as an empty text, so the empty projection of the final case
    // holds whether the label is blank or gone.
    std::string Read(std::string_view name)
    {
        auto const node = FindNode(name);
        return node ? node->GetComponent<Stage::Label>()->Text() : "";
    }
    void OpenBoard(std::string const& round)
    {
        // Leaves the last board first, so that the next one is opened anew.
        Open("/landingpage");
        Open("/leaderboards/" + std::to_string(Load(round)->Rounds.front()->Id()));
        Settle();
    }
};

// Red comes first, then blue. The text has no outer braces, since it goes into two objects: the
// event and its one round.
std::string Scores(double red, double redProjected, double blue, double blueProjected)
{
    return R"("Results":[{"Score":)" + std::to_string(red) + R"(,"ProjectedScore":)" + std::to_string(redProjected)
        + R"(},{"Score":)" + std::to_string(blue) + R"(,"ProjectedScore":)" + std::to_string(blueProjected) + "}]";
}

}

TEST_CASE_FIXTURE(StandingTest, "The board of a round begins with the event's standing, which folds out")
{
    OpenBoard("Friends' Cup Round 1");
    CHECK(Read("StandingTitle") == "Round 1 finished");
    REQUIRE(Shows("Team Blues"));
    float const height = FindNode("Versus")->Parent()->Height();
    TapNode("Versus");
    Settle();
    CHECK(FindNode("Versus")->Parent()->Height() > height);
    CHECK(Read("RedPoints") == Read("Red/Points"));

    Server.Fail("GET rvb/result");
    OpenBoard("Friends' Cup Round 2");
    CHECK(Shows("Our server has a problem"));
    CHECK(Read("Red/Points") != "-"); // The last standing stays.
}

TEST_CASE_FIXTURE(StandingTest, "The standing says who leads, and whether it is final")
{
    struct Case {
        std::string Scores;
        bool IsFinished;
        char const *Title, *Red, *Projected;
        bool RedLeads, BlueLeads;
    };
    // Points decide who leads, not the projection: at 2.5 to 3.5 blue leads, though red is
    // projected to win 7 to 5.
    for (auto const& test : {Case{Scores(0, 0, 0, 0), false, "Projected", "0", "-", false, false},
             Case{Scores(0, 2, 0, 1), false, "Projected", "0", "2", false, false},
             Case{Scores(2.5, 7, 3.5, 5), false, "Projected", "2½", "7", false, true},
             Case{Scores(3.5, 3.5, 2.5, 2.5), true, "Final", "3½", "", true, false}}) {
        CAPTURE(test.Scores);
        Server.Replace("GET rvb/result",
            "{" + test.Scores + R"(,"RoundResults":[{)" + test.Scores + R"(}],"IsFinished":)"
                + (test.IsFinished ? "true}" : "false}"));
        OpenBoard("Friends' Cup Round 2");
        CHECK(Read("StandingTitle") == test.Title);
        CHECK(Read("Red/Points") == test.Red);
        CHECK(Read("Red/Projection") == test.Projected);
        CHECK((FindNode("RedLeads") != nullptr) == test.RedLeads);
        CHECK((FindNode("BlueLeads") != nullptr) == test.BlueLeads);
        CHECK((FindNode("Red/Fill") != nullptr) == test.IsFinished);
    }
}
