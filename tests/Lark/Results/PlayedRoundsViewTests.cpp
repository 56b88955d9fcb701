/*
 * Covers the list of played rounds, from the rules that sort rounds into months to the screen
 * where they are searched, opened and deleted. Two cases call RoundHistory directly with made-up
 * rounds, and the others drive the app against a test server whose answers they replace, fail or
 * cut off. An answer has to be replaced before the screen that fetches it is opened. Replaced
 * answers hold for whichever golfer is asked about.
 */
#include "Lark/AppTest.h"
#include "Lark/Results/Model/RoundHistory.h"
#include "Lark/Results/Screens/History/PlayedRoundsRows.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Stage/Node.h"
#include "Stage/Text/Label.h"

#include <doctest/doctest.h>

using namespace Lark;
using namespace Lark::Results;

namespace {

struct HistoryTest : Testing::AppTest {
    // As a member initialiser this signs in before the body of a case runs, so the first fetch of
    // rounds has already been asked for.
    int64_t const Me = SignIn();

    void OpenHistory(int64_t userId)
    {
        Open("/profile/" + std::to_string(userId) + "/playedrounds/all");
        Settle();
    }

    void Search(std::string const& text)
    {
        Type("Name, course or player", text);
        // The search starts with the return key, not while typing.
        PressReturn();
        Settle();
    }

    void SwipeFirstRound()
    {
        auto const row = FindNode("Plate/Round");
        // Stops here when the list is empty, before the row is used.
        REQUIRE(row);
        auto const middle = row->WorldRect().Center();
        // Goes 400 to the left at the same height, so that it counts as a swipe of the row and not
        // as scrolling.
        Drag(middle, {middle.X - 400, middle.Y});
        Settle();
    }
};

// The start is in UTC, and the zone's name decides on which day the round falls at its club.
LegacyRoundPtr MakeRound(int64_t id, char const* zone, DateTime start, bool isCompleted = true)
{
    return std::make_shared<LegacyRoundObject>(LegacyRoundObject{
        .RoundId = id, .Name = "Round", .StartTime = start, .ClubTimezone = {zone}, .GameCompleted = isCompleted});
}

}

TEST_CASE("The history goes by the calendars of the clubs, and lists the next game first")
{
    auto const* const melbourne = "Australia/Melbourne";
    auto const* const losAngeles = "America/Los_Angeles";
    bool const isCompleted = false;
    // Now is 2 o'clock UTC on 3 February, which is 13 o'clock in Melbourne. Round 5 starts at 21
    // UTC on 31 December, which is 8 in the morning of 1 January there, so it belongs to January.
    // Round 6 starts at 0:15 UTC on 1 January, which is still 16:15 on 31 December in Los Angeles,
    // so it belongs to December.
    auto const sections = RoundHistory::Split(
        {
            MakeRound(1, melbourne, {2027, 2, 20, 21}, isCompleted),
            MakeRound(2, melbourne, {2027, 2, 3, 21}, isCompleted), // Tomorrow at 8 there.
            MakeRound(3, melbourne, {2027, 2, 3, 1}, isCompleted), // An hour ago.
            MakeRound(4, losAngeles, {2027, 2, 3, 3}, isCompleted), // In an hour.
            MakeRound(5, melbourne, {2026, 12, 31, 21}), // New Year's Day.
            MakeRound(6, losAngeles, {2027, 1, 1, 0, 15}), // New Year's Eve.
            MakeRound(7, melbourne, {1970, 1, 1}),
            nullptr,
        },
        DateTime(2027, 2, 3, 2));
    // Strings the ids together, so that one comparison covers both which rounds are in a section
    // and their order.
    auto const idsOf = [](RoundHistory::Rounds const& rounds) {
        std::string ids;
        for (auto const& round : rounds)
            ids += std::to_string(round->RoundId);
        return ids;
    };
    // Coming rounds go from the soonest to the latest: round 4 in an hour, round 2 in 19 hours,
    // round 1 on the 20th.
    CHECK(idsOf(sections.Upcoming) == "421");
    // The round that starts in 1970 and the null entry make no month. Round 3 has begun without
    // being completed, and counts under February and not as upcoming.
    REQUIRE(sections.Months.size() == 3);
    CHECK(sections.Months[0].FirstDay == DateTime(2027, 2, 1));
    CHECK(idsOf(sections.Months[0].Rounds) == "3");
    CHECK(sections.Months[1].FirstDay == DateTime(2027, 1, 1));
    CHECK(idsOf(sections.Months[1].Rounds) == "5");
    CHECK(sections.Months[2].FirstDay == DateTime(2026, 12, 1));
    CHECK(idsOf(sections.Months[2].Rounds) == "6");
}

TEST_CASE("Who leaves a tournament keeps its played rounds, and who deletes it loses them")
{
    LegacyRoundObject const coming{.EventId = 5, .RoundId = 2, .CreatorId = 1, .TournamentType = "user"};
    auto later = coming, played = coming, other = coming;
    // Two rounds of the same event, one still to come and one played, and one round of another
    // event.
    later.RoundId = 3;
    played.RoundId = 4;
    played.GameCompleted = true;
    other.EventId = 6;
    for (int64_t const userId : {1, 2}) {
        bool const isOrganiser = userId == coming.CreatorId;
        CAPTURE(isOrganiser);
        CHECK(RoundHistory::IsDeletedWith(later, coming, userId));
        // User 1 created the event and loses the played round with it, while user 2 only leaves
        // and keeps it.
        CHECK(RoundHistory::IsDeletedWith(played, coming, userId) == isOrganiser);
        CHECK(!RoundHistory::IsDeletedWith(other, coming, userId));
        // The reverse doesn't hold for either user: removing a played round leaves the coming ones
        // alone.
        CHECK(!RoundHistory::IsDeletedWith(coming, played, userId));
    }
}

TEST_CASE_FIXTURE(HistoryTest, "Signing in fetches the rounds once") { CHECK(Server.Count("GET rounds") == 1); }

TEST_CASE_FIXTURE(HistoryTest, "The history is reached from the home page and searched")
{
    Drag({540, 700}, {540, 1300}, 90);
    Tap("Played rounds (");
    CHECK(Sees("All rounds"));
    CHECK(Sees("Handicap"));

    Search("no such round");
    CHECK(!FindNode("GameName"));
    Tap("icon:close");
    CHECK(Sees("All rounds"));

    Search("Order of Merit");
    CHECK(Sees("Search results"));
    CHECK(FindNode("GameName"));
}

TEST_CASE_FIXTURE(HistoryTest, "The history doesn't wait for its counts, and says why its rounds have failed")
{
    // The counts stay broken to the end of the case. Only the rounds are restored, so the list has
    // to appear without them.
    Server.Fail("GET gamestats");
    Server.Disconnect("GET rounds");
    OpenHistory(Me);
    CHECK(Sees("No connection"));

    Server.Restore("GET rounds");
    Tap("Try again");
    CHECK(Sees("All rounds"));
    CHECK(FindNode("GameName"));
}

TEST_CASE_FIXTURE(HistoryTest, "A round is deleted by a swipe, only from the golfer's own history")
{
    Server.Replace("GET ongoingrounds", "[]");
    // Both golfers get this same round, so only whose history it is can make the difference to the
    // swipe.
    Server.Replace("GET rounds",
        R"([{"EventId":900001,"RoundId":900002,"Name":"<b>Rainy</b> nine","GameCompleted":true,"StartTime":"2025-05-03T10:00:00Z"}])");
    OpenHistory(Server.UserId("henrik.sandell"));
    CHECK(Sees("<b>Rainy</b> nine"));
    SwipeFirstRound();
    CHECK(!Shows("Delete"));

    OpenHistory(Me);
    // The first attempt fails. After its message the month heading must still be there, as nothing
    // was deleted.
    Server.Fail("DELETE user/*/game/900001");
    SwipeFirstRound();
    Tap("Delete");
    Tap("Yes, remove this round");
    Tap("OK");
    CHECK(Sees("May"));

    Server.Restore("DELETE user/*/game/900001");
    SwipeFirstRound();
    Tap("Delete");
    // Taken before the confirmation, because the heading is on its way out afterwards and has to
    // be followed as it slides off to the left.
    auto const month = FindNode("List")->GetComponentsInChildren<PlayedRoundsListHeader>().back()->GetNode();
    Tap("Yes, remove this round");
    CHECK(WaitUntil([&] { return month->AnchoredPosition().X < -500; }));
    CHECK(Sees("No rounds yet"));
    CHECK(Shows("Play golf"));
    CHECK(!Shows("May"));
    // One call for the attempt that failed and one for the one that worked.
    CHECK(Server.Count("DELETE user/*/game/900001") == 2);
}

TEST_CASE_FIXTURE(HistoryTest, "A result without a figure to par stands alone in its card, and is red under par")
{
    struct Case {
        char const* Result;
        char const* Text;
    };
    Server.Replace("GET ongoingrounds", "[]");
    // In the first two the score already is the figure to par, so a second figure would repeat it.
    // In the third the score is a dash, and the place 2 is shown as "2nd".
    for (auto const& [result, text] : {
             Case{R"("Score":"E","ToPar":"0")", "E"}, Case{R"("Score":"-3","ToPar":"-3")", "-3"},
             Case{R"("Score":"-","ToPar":"","Result":2)", "2nd"}, // Skins with a ball picked up, and no match.
         }) {
        Server.Replace("GET rounds",
            R"([{"EventId":900003,"RoundId":900003,"Name":"Round","GameCompleted":true,"StartTime":"2025-05-03T10:00:00Z",)"
                + std::string(result) + "}]");
        OpenHistory(Me);
        auto const card = FindNode("Plate/Round");
        REQUIRE(card);
        auto const label = card->FindDeep("Result")->GetComponent<Stage::Label>();
        CHECK(label->Text() == text);
        // Only a text with a leading minus may be red, which of the three is "-3".
        CHECK((label->Color() == Shell::ColorManager::GetColor("CHART_RED")) == std::string(text).starts_with('-'));
        CHECK(!card->FindDeep("ToPar")->IsSelfActive());
        // Leaves the history, so that the next turn opens it afresh with its own answer.
        PressBack();
    }
}

TEST_CASE_FIXTURE(HistoryTest, "A golfer finds the tee times of the coming rounds from the home page")
{
    Drag({540, 600}, {540, 1500}, 90);
    Tap("Upcoming rounds: 4");
    REQUIRE(WaitUntil([&] { return FindNode("Round/Date") != nullptr; }));
    // The colon shows that the date comes with a time of day.
    CHECK(FindNode("Round/Date")->GetComponent<Stage::Label>()->Text().find(':') != std::string::npos);
}

TEST_CASE_FIXTURE(HistoryTest, "Deleting a round of an event leaves its other rounds in the history")
{
    // Each round has an event id of its own, and only the parent event is shared.
    auto const round = [](std::string const& id) {
        return R"({"EventId":)" + id + R"(,"RoundId":)" + id + R"(,"Name":"Cup Round )" + id
            + R"(","GameCompleted":true,"Score":"1st","PlayerCount":2,"WithPlayers":[{"ProfileId":7}],)"
              R"("Parent":{"EventId":900001,"TournamentType":"rvb"},"StartTime":"2025-05-03T10:00:00Z"})";
    };
    Server.Replace("GET ongoingrounds", "[]");
    Server.Replace("GET rounds", "[" + round("900003") + "," + round("900002") + "]");
    // The deletion goes to the address of the round and not to that of a game, so that the rest of
    // the event is untouched.
    Server.Replace("DELETE user/*/round/900003", "{}");
    OpenHistory(Me);
    SwipeFirstRound();
    Tap("Delete");
    // Replaced before the confirmation, so that a fetch right after the deletion no longer brings
    // back the round.
    Server.Replace("GET rounds", "[" + round("900002") + "]");
    Tap("Yes, remove this round");
    CHECK(Gone("Round 900003"));
    CHECK(Sees("Round 900002"));
}

TEST_CASE_FIXTURE(
    Testing::AppTest, "Without rounds the home page says where they will show, and the statistics are short")
{
    // Searches the whole canvas, including nodes that are switched off, whose own state is then
    // checked.
    auto const finds = [&](char const* name) { return Canvas()->FindDeep(name); };
    Server.Disconnect("GET rounds");
    auto const me = SignIn();
    // Rounds that couldn't be fetched are not the same as no rounds, so the hint stays hidden
    // here.
    CHECK(!finds("NoRounds")->IsSelfActive());

    Server.Restore("GET rounds");
    Server.Replace("GET rounds", "[]");
    Server.Replace("GET stats", "[]");
    Restart();
    // The node may be missing while the app starts again, so it is looked for before its state is
    // read.
    CHECK(WaitUntil([&] { return finds("NoRounds") && finds("NoRounds")->IsSelfActive(); }));

    Open("/profile/" + std::to_string(me));
    Settle();
    auto const card = finds("StatsState")->Parent();
    CHECK(card->Height() < 700);

    Server.Restore("GET stats");
    Open("/profile/" + std::to_string(Server.UserId("henrik.sandell")));
    Settle();
    // The same card is measured again, so it has to grow back once another profile brings
    // statistics.
    CHECK(card->Height() > 1200);
}
