/*
 * Opens the handicap history, its cards and the pages around it, and compares what they show with
 * the rounds that the manager holds. The fixture signs in and loads the history before a case
 * begins, so a case that needs fewer rounds or a failed fetch first reports a happening, which
 * makes the app ask again. RoundHistory() begins with the newest round.
 */
#include "Lark/AppTest.h"

#include "Backend/Database.h"
#include "Device/ScreenArea.h"
#include "Lark/Base/Happenings.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Handicaps;

namespace {

struct HistoryTest : Testing::AppTest {
    WHSProviderManager& Manager = Services::Need<WHSService>().Manager;
    int64_t const Me = SignIn();

    // The members are set before this body runs, so the golfer is signed in by the time the
    // history is fetched.
    HistoryTest() { REQUIRE_FALSE(Await(Manager.UpdateAllData())); }

    std::string TextOf(std::string_view node)
    {
        REQUIRE(FindNode(node));
        return FindNode(node)->GetComponent<Stage::Label>()->Text();
    }

    // Keeps the newest rounds and can only take others away, so repeated calls need falling
    // counts. The rows are deleted on the server, and the report tells the app that its own list
    // is out of date.
    void KeepRounds(int count)
    {
        auto const& rounds = Manager.RoundHistory();
        REQUIRE(std::ssize(rounds) >= count);
        for (auto const& round : std::span(rounds).subspan(std::size_t(count)))
            Server.Db().Execute("DELETE FROM FederationScores WHERE Id = ?", round.Id);
        Happenings::Report(Happening::Round);
    }
};

}

TEST_CASE_FIXTURE(HistoryTest, "The lowest index needs 20 rounds, and the list sets older ones apart")
{
    // With 21 rounds there is a lowest index and one round is set apart as older, while 19 is just
    // short of both.
    for (int const count : {21, 19, 3}) {
        CAPTURE(count);
        KeepRounds(count);
        Open("/whs/history");
        Settle();
        CHECK(TextOf("Total") == std::to_string(count));
        CHECK((TextOf("Lowest/Value") != "-") == (count >= 20));
        Tap("All rounds");
        Settle();
        for (int swipe = 0; swipe < 3; ++swipe)
            Drag({540, 200}, {540, 1500});
        Settle();
        CHECK(Shows(std::to_string(count) + "."));
        CHECK(Shows("Older rounds") == (count > 20));
    }
    KeepRounds(0);
    Open("/whs/history");
    CHECK(Sees("No handicap rounds yet"));
}

TEST_CASE_FIXTURE(HistoryTest, "A history that can't be fetched says so, and can be tried again")
{
    // Without the report, the history that the fixture has loaded could be shown, and the broken
    // connection would go unnoticed.
    Happenings::Report(Happening::Round);
    Server.Disconnect("GET scores");
    TapNode("HandicapButton");
    CHECK(Sees("No connection"));
    Server.Restore();
    Tap("Try again");
    CHECK(Sees("to HCP or better"));
}

TEST_CASE_FIXTURE(HistoryTest, "Dragging the chart chooses a round, whose card has its own index before")
{
    Open("/whs/history");
    Settle();
    // Two sevenths of 984 are about 281, which moves the choice two rounds on, from the newest at
    // index 0 to index 2.
    Drag({300, 1200}, {300 + 2 * 984 / 7.f, 1200});
    auto const round = Manager.RoundHistory()[2];
    CHECK(TextOf("Differential/Value") == round.ScoreDifferentialFormatted());
    TapNode("ScorecardButton");
    CHECK(Sees(
        "Handicap " + round.HandicapBeforeRoundFormatted() + " | Playing HCP " + round.PlayingHandicapFormatted()));
    CHECK(TextOf("Total/Value").ends_with(" / " + std::to_string(round.Points)));
    CHECK_FALSE(TextOf("Total/Value").starts_with("-")); // The holes were fetched.
}

TEST_CASE_FIXTURE(HistoryTest, "A card that can't be fetched says so, but not on another page")
{
    auto const route = "/whs/scorecard/" + Manager.RoundHistory().front().Id;
    Open("/whs/scorecard/unknown");
    CHECK(Sees("doesn't know this round"));

    // The card's request gets no answer. Leaving its page before it fails shows that the late
    // failure doesn't disturb the next page.
    Server.Silence();
    Open(route);
    Open("/whs/info");
    Wait(120);
    CHECK(OpenRoute() == "/whs/info");
}

TEST_CASE_FIXTURE(HistoryTest, "A card leads whoever has no linked handicap to the link, and not out of Lark")
{
    // The fixture's golfer has a linked handicap, so somebody without one has to take over.
    SignOut();
    SignIn("jonas.ekberg");
    Open("/whs/scorecard/1");
    Tap("Link your handicap");
    CHECK(WaitUntil([] { return OpenRoute() == "/whs/info"; }));
    CHECK(IsSignedIn());
}

TEST_CASE_FIXTURE(HistoryTest, "The pages about handicap rounds can be turned by arrows, to the last and back")
{
    Open("/whs/info");
    CHECK_FALSE(FindNode("Previous"));
    TapNode("Next");
    CHECK(Sees("Follow your progress"));
    TapNode("Next");
    CHECK(Sees("Know what counts"));
    CHECK(WaitUntil([this] { return !FindNode("Next"); }));
    TapNode("Previous");
    CHECK(Sees("Follow your progress"));
}

TEST_CASE_FIXTURE(HistoryTest, "A phone on its side shows the table, whose rows open their cards")
{
    auto& screen = Phone<Device::SimulatedScreenArea>();
    Open("/whs/roundhistory");
    Settle();
    screen.Turn(Device::Orientation::LandscapeLeft);
    Settle();
    auto const round = Manager.RoundHistory().front();
    TapNode("Rating");
    CHECK(Sees("Handicap " + round.HandicapBeforeRoundFormatted() + " |"));
    screen.Turn(Device::Orientation::Portrait);
    CHECK(Gone("CR/Slope"));

    // The table belongs to the page of the history, so turning the phone elsewhere must not bring
    // it up.
    Open("/landingpage");
    screen.Turn(Device::Orientation::LandscapeRight);
    Settle();
    CHECK_FALSE(Shows("CR/Slope"));
}
