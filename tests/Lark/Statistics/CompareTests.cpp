/*
 * Checks the comparison of golfers from the bare calculation up to the page. The first tests hand
 * statistics straight to Head2Head::Compare and to the norms of a handicap group. The later ones
 * replace, hold or cut off answers of the server, open the comparison tab and read its nodes.
 * StartDuel is their common way to a comparison with Henrik, so the answers it shall meet have to
 * be set up before it is called.
 */
#include "Lark/Statistics/StatisticsTest.h"

#include "Device/ShareSheet.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Statistics/Model/ComparisonGroupManager.h"
#include "Lark/Statistics/Model/Head2Head.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"

using namespace Lark;
using namespace Lark::Statistics;
using Head2Head::Tab;
using Head2Head::Winner;

namespace {

// The numbers of rounds take part in the duel, and distances are printed as bare meters.
Head2Head::Options const Plain{
    .ComparesRoundCounts = true, .DistanceText = [](float meters) { return Format::Number(meters); }};

struct CompareTest : StatisticsTest {
    void StartDuel()
    {
        OpenTab("comparison");
        TapNode("RightPlayer");
        // Part of the name in capitals is enough, so the search has to ignore case.
        Type("Search", "HENR");
        Tap("Henrik Sandell");
        TapNode("StartCompare");
        Settle();
    }
};

}

TEST_CASE("A row is won by the better value, unless both read the same or one is missing")
{
    StatsObject left;
    left.RoundsPlayed = 3;
    left.FairwayEntries = 10;
    // The copy is made after the common fields: both have three rounds and ten fairway entries,
    // and what is set from here on belongs to one side.
    auto right = left;
    left.StrokesPerRound = 80;
    right.StrokesPerRound = 79;
    // 0.471 and 0.474 both read 47 %, so nobody wins the row although the right value is higher.
    // The greens below, 10 % against 5 %, do have a winner.
    left.FairwayHitRate = 0.471f;
    right.FairwayHitRate = 0.474f;
    left.GIRRate = 0.1f;
    right.GIRRate = 0.05f;
    left.PuttsPerRound = 30;
    left.PenaltiesPerRound = 2; // The other golfer never enters any.
    auto const rows = Head2Head::Compare(Tab::Overview, left, right, Plain);
    // The result of find is dereferenced unchecked, so a term asked for here has to be among the
    // rows.
    auto const row = [&](std::string const& term) { return *std::ranges::find(rows, term, &Head2Head::Row::Term); };
    CHECK(row("ScoringAverage").Winner == Winner::Right);
    CHECK(row("FairwayHits").Winner == Winner::None);
    CHECK(row("GreenHits").Winner == Winner::Left);
    CHECK(row("PuttingAverage").Winner == Winner::None);
    CHECK(row("Penalties").Winner == Winner::None);
    CHECK(row("UpAndDowns").Left == "N/A");

    // With no hit and no miss counted there is nothing to take a share of, and the row reads N/A
    // although a hit rate is still set.
    left.FairwayHits = left.FairwayMissLefts = left.FairwayMissRights = 0;
    CHECK(Head2Head::Compare(Tab::Accuracy, left, right, Plain).at(1).Left == "N/A");
}

TEST_CASE("Nine holes are measured by the norms of nine, and win no duel against eighteen")
{
    StatsObject nine;
    nine.RoundsPlayed = 2;
    nine.StrokesPerRound = 47;
    // The length of a round follows from the two averages, as HolesPlayed isn't set: 47 / 5.2 is
    // about 9 holes, and 90 / 5 below is 18.
    nine.StrokesPerHole = 5.2f;
    nine.PuttsPerRound = 18;
    nine.GIRRate = 0.3f;
    auto const norms = ComparisonGroupManager::GetExactByHcp(18);
    CHECK(norms.For(nine).StrokesPerRound.Average == doctest::Approx(46.95));
    CHECK(norms.For(nine).PuttsPerRound.Average == doctest::Approx(17.6));
    // A rate doesn't depend on the number of holes, so its norm stays as it is while the norms per
    // round shrink.
    CHECK(norms.For(nine).GIRRate.Average == norms.GIRRate.Average);

    auto eighteen = nine;
    eighteen.StrokesPerRound = 90;
    eighteen.StrokesPerHole = 5;
    eighteen.PuttsPerRound = 33;
    eighteen.GIRRate = 0.4f;
    CHECK(norms.For(eighteen).StrokesPerRound.Average == norms.StrokesPerRound.Average);
    // Strokes and putts of nine holes would beat those of eighteen merely by being fewer, so these
    // rows have no winner. The rate of greens can be compared, and 0.4 beats 0.3.
    for (auto const& row : Head2Head::Compare(Tab::Overview, nine, eighteen, Plain))
        CHECK(row.Winner == (row.Term == "GreenHits" ? Winner::Right : Winner::None));
}

TEST_CASE("A round that was broken off is measured by its own holes, and wins no figure per round")
{
    StatsObject twelve;
    twelve.RoundsPlayed = 1;
    twelve.HolesPlayed = 12;
    twelve.PuttsPerRound = 18;
    twelve.PuttsPerHole = 1.5f;
    twelve.GIRRate = 1;
    twelve.LongestDrive = 250;
    auto const norms = ComparisonGroupManager::GetExactByHcp(8);
    // The norm shrinks to two thirds. A norm of 30 putts, for example, would become 20 for twelve
    // holes.
    CHECK(norms.For(twelve).PuttsPerRound.Average == doctest::Approx(norms.PuttsPerRound.Average * 12 / 18));
    CHECK(norms.For(twelve).PuttsPerRound.IsInputBetterThanTarget(18));

    auto many = twelve;
    many.HolesPlayed = 180;
    many.PuttsPerRound = 27;
    many.GIRRate = 0.5f;
    many.LongestDrive = 200;
    for (auto const& row : Head2Head::Compare(Tab::Overview, twelve, many, Plain)) {
        // The longest drive and the rate of greens hold for a round of any length. Putts per round
        // don't: 18 over twelve holes and 27 over eighteen are both 1.5 a hole.
        bool const isWon = row.Term == "LongestDrive" || row.Term == "GreenHits";
        CHECK_MESSAGE(row.Winner == (isWon ? Winner::Left : Winner::None), row.Term);
    }

    // Both have broken off after twelve holes, so figures per round can be compared again: 18
    // putts beat 20, and the rows with equal values have no winner.
    auto partner = twelve;
    partner.PuttsPerRound = 20;
    for (auto const& row : Head2Head::Compare(Tab::Overview, twelve, partner, Plain))
        CHECK_MESSAGE(row.Winner == (row.Term == "PuttingAverage" ? Winner::Left : Winner::None), row.Term);
}

TEST_CASE_FIXTURE(StatisticsTest, "Every row has a name, and no value for a golfer without rounds")
{
    for (auto const tab : {Tab::Overview, Tab::Scoring, Tab::Accuracy, Tab::ShortGame}) {
        for (auto const& row : Head2Head::Compare(tab, {}, {}, Plain)) {
            // A row's term is also the key of its translated text, so a row without a text is
            // caught here.
            CHECK_MESSAGE(Texts::ScriptLocalization::Find(row.Term), row.Term);
            CHECK(row.Left == "N/A");
        }
    }
}

TEST_CASE_FIXTURE(CompareTest, "Two golfers are compared under a filter each")
{
    SetOverall(Me, R"("RoundsPlayed":9,"StrokesPerRound":88,"GIRRate":0.3,"PuttsPerRound":31)");
    SetOverall(Henrik, R"("RoundsPlayed":20,"StrokesPerRound":80,"GIRRate":0.2,"PuttsPerRound":33)");
    StartDuel();
    // The golfer wins the greens and the putts, Henrik the scoring average. The rounds, 9 against
    // 20, are left out so far.
    CHECK(Read("Result") == "2<i>-</i>1");

    Tap("icon:tune");
    Tap("Reset");
    TapNode("Second/Amount");
    PressBack();
    PressBack();
    CHECK(Read("Table/Second/Subtitle") == std::to_string(ServerTime::ThisYear()));
    // Henrik's 20 rounds beat 9, which gives him his second point.
    CHECK(Read("Result") == "2<i>-</i>2"); // Now the numbers of rounds count.

    Tap("Accuracy");
    CHECK(Sees("Greens a round"));
    CHECK_FALSE(FindNode("Result"));

    Open("/notifications");
    CHECK(Gone("Greens a round"));
}

TEST_CASE_FIXTURE(CompareTest, "A comparison that has failed is tried again, and its picture leaves no copy")
{
    // One side's statistics are enough to fail the whole comparison, so no result may be shown.
    Server.Disconnect(Format::Text("GET user/{0}/stats", Henrik));
    StartDuel();
    CHECK_FALSE(FindNode("Result"));
    Server.Restore();
    Tap("Try again");
    CHECK(Sees("Scoring average"));

    Tap("icon:share");
    auto const& shown = Phone<Device::SimulatedShareSheet>().Shown;
    REQUIRE(WaitUntil([&] { return !shown.empty(); }));
    // The picture's node stays in the tree, so it is asked whether it is active and not whether it
    // exists. The three steps up depend on how the page is nested and have to follow a change of
    // the layout.
    auto const copy = FindNode("Table")->Parent()->Parent()->Parent()->Find("Capture");
    CHECK_FALSE(copy->IsSelfActive());
}

TEST_CASE_FIXTURE(CompareTest, "The pages of a comparison are swiped, and the tabs follow")
{
    OpenTab("comparison");
    // A page's nodes are there while it is the one in view, so the presence of this node tells
    // which page is open.
    CHECK_FALSE(FindNode("CompareInfo"));
    Drag({900, 500}, {200, 500});
    CHECK(WaitUntil([&] { return FindNode("CompareInfo") != nullptr; }));
    CHECK(FindNode("RankingTab")->GetComponent<Stage::Toggle>()->IsOn());
    Tap("Head to head");
    CHECK(WaitUntil([&] { return FindNode("CompareInfo") == nullptr; }));
}

TEST_CASE_FIXTURE(CompareTest, "A golfer without friends is led to the search for some")
{
    Server.Replace("GET community", "[]");
    OpenTab("comparison");
    TapNode("RightPlayer");
    Tap("Find friends");
    CHECK(OpenRoute() == "/findusers");
    CHECK(Gone("Choose a player"));
}

TEST_CASE_FIXTURE(
    CompareTest, "The handicap groups start with the golfer's own, and a late season doesn't replace a newer one")
{
    // The seasons are out of order, so reading 2024 below shows that the newest is chosen and not
    // the first or the last.
    Server.Replace("GET 2/user/*/stats",
        R"([{"Type":"season","Group":"2023"},{"Type":"season","Group":"2024"},{"Type":"season","Group":"2022"}])");
    Server.Replace("GET 3/user/*/stats", R"([{"Type":"all","StrokesPerRound":84}])");
    // Statistics that were fetched earlier are dropped, so that the page asks for the replaced
    // ones.
    StatsAPI::Clear();
    OpenTab("comparison");
    Tap("HCP groups");
    CHECK(Read("Season/Choice") == "2024");
    auto const ownAverage = Read("AverageScore/Average");
    TapNode("Groups/Group");
    Tap("Group 1");
    CHECK(Read("AverageScore/Average") != ownAverage);
    // Another group changes the norm alone; the golfer's own 84 stays.
    CHECK(Read("AverageScore/Value") == "84.0");

    Server.Restore();
    // The season 2023 is chosen while its answer is held, and then 2024 again. When the answer
    // comes at last, it must not overwrite the figures of 2024.
    Server.Hold("GET stats");
    Tap("2024");
    Tap("2023");
    Settle();
    TapNode("Groups/Season");
    Tap("2024");
    Settle();
    Server.Release("GET stats");
    CHECK(Read("AverageScore/Value") == "84.0");
}

TEST_CASE_FIXTURE(CompareTest, "The own place is pinned over the leaderboard until it scrolls into sight")
{
    std::string entries;
    for (int position = 1; position <= 14; ++position) {
        // Doubled braces come out as single ones, and a comma precedes each entry but the first.
        // Position 13 is the golfer's own, with the score 70 + 13 = 83 that is read below.
        entries +=
            Format::Text(R"({0}{{"Position":{1},"ScoreString":"{2}","User":{{"UserId":{3},"FirstName":"Golfer"}}}})",
                position > 1 ? "," : "", position, 70 + position, position == 13 ? Me : 9000 + position);
    }
    // Three boards for three cases: the golfer has a place in the first, the second is empty, and
    // the third lists somebody else.
    Server.Replace("GET ", R"([{"Type":"strokes","Entries":[)" + entries + R"(]},{"Type":"mostrounds","Entries":[]},
        {"Type":"putts","Entries":[{"Position":1,"ScoreString":"31.0","User":{"UserId":9001,"FirstName":"Golfer"}}]}])");
    OpenTab("comparison");
    Tap("Leaderboard");
    CHECK(Read("OwnRow/Value") == "<b>83</b>");
    // The pinned row isn't removed when the own place scrolls into sight, so its opacity tells
    // whether it can be seen.
    auto const pinned = FindNode("Pinned")->GetComponent<Stage::CanvasGroup>();
    CHECK(pinned->Alpha() == 1);
    Drag({540, 450}, {540, 1400});
    Settle();
    CHECK(pinned->Alpha() == 0);

    Tap("Scores");
    Tap("Putts");
    Settle();
    CHECK(pinned->Alpha() == 1); // A golfer with too few holes reads so.
    CHECK(Read("OwnRow/Value") == "<b>N/A</b>");

    Tap("Putts");
    Tap("Rounds together");
    CHECK(Sees("Play a round with a friend"));
}
