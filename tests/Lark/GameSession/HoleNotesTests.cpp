/*
 * Checks the notes a golfer keeps for the holes of a course, comparing what the hole panel shows
 * with what the server has stored. Each test fills the panel with Init and moves it with GoTo,
 * while the second device writes straight to the server. The order of cutting the network, writing
 * and restoring it decides what a test proves.
 */
#include <fmt/format.h>

#include "Lark/Api/Connection.h"
#include "Lark/GameSession/RoundTest.h"
#include "Lark/GameSession/Services/HoleNotesService.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Statistics/Screens/HoleStatsView.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using namespace Lark::GameSession;

namespace {

struct NotesTest : RoundTest {
    HoleNotesAPI& Notes = Services::Need<HoleNotesService>().API;
    Statistics::HoleStatsView* Panel = nullptr;

    NotesTest()
    {
        Start(Game::GameFormat::StrokePlayIndividual, 1);
        Open("/mainmenu");
        Panel = Stage::Templates::Instantiate<Statistics::HoleStatsView>(
            "UI/Statistics/HoleStats", Shell::RouteViewController::CurrentView()->GetNode());
    }
    void GoTo(int hole)
    {
        Panel->UpdateHole(hole);
        Settle();
    }
    void WriteElsewhere(int hole, std::string const& note) // With a reminder, on another device.
    {
        Server.Send("nora.lindqvist", fmt::format("PUT 3/user/me/course/{}/hole/{}/note", Round()->CourseId(), hole),
            fmt::format(R"({{"Note":"{}","Reminder":true}})", note));
    }
    // Forces a refresh, so that the comparison is with the server's notes and not with those the
    // phone already holds.
    HoleNotesAPI::Notes OnServer()
    {
        return Await(Notes.FetchByIds(Round()->CourseId(), /*forceRefresh=*/true)).Value();
    }
};

}

TEST_CASE_FIXTURE(NotesTest, "A note that is refused stays open with its text")
{
    Panel->Init(Round()->CourseId());
    GoTo(3);
    TapNode("NoteButton");
    CHECK(Sees("Hole 3 | Par"));
    Type("Club, line", "Aim left");
    Server.Fail("PUT note", {.Status = 400});
    Tap("Done");
    Tap("OK");
    Settle();
    CHECK(Shows("Aim left"));
    Server.Restore();
    // The same window is used again: the text survived the refusal, so nothing has to be typed a
    // second time.
    Tap("Done");
    CHECK(Gone("Aim left"));
    CHECK(OnServer() == HoleNotesAPI::Notes{{3, "Aim left", false}});
    CHECK(FindNode("NoteDot"));
}

TEST_CASE_FIXTURE(
    NotesTest, "A note that is written without a network waits for it, and replaces that of another device")
{
    Panel->Init(Round()->CourseId());
    GoTo(3);
    Server.Disconnect();
    TapNode("NoteButton");
    Type("Club, line", "Aim left");
    Tap("Done");
    CHECK(Gone("Aim left"));
    CHECK(FindNode("NoteDot"));
    // Reports no error although the network is away, and takes the place of "Aim left", which is
    // still waiting.
    REQUIRE(!Await(Notes.SetNote(Round()->CourseId(), {3, "Aim right", false})));
    Server.Restore();
    WriteElsewhere(3, "Seven iron");
    // Comes after the other device's write, so the waiting note arrives last and wins, with its
    // reminder off.
    Api::Connection::OnBack()();
    Settle();
    CHECK(OnServer() == HoleNotesAPI::Notes{{3, "Aim right", false}});
}

TEST_CASE_FIXTURE(NotesTest, "A note reminds at its hole until the hole is played, or the reminder is switched off")
{
    for (int const hole : {2, 3})
        REQUIRE(!Await(Notes.SetNote(Round()->CourseId(), {hole, "Water on " + std::to_string(hole), true})));
    Panel->Init(Round()->CourseId());
    GoTo(1);
    CHECK(!Shows("Water"));
    GoTo(2);
    CHECK(Shows("Water on 2"));
    TapNode("CloseNote");
    GoTo(2); // Any change of the game does this.
    CHECK(!Shows("Water"));

    GoTo(3);
    TapNode("Remind");
    TapNode("CloseNote");
    Settle();
    // Only hole 3 has lost its reminder: closing a note, as on hole 2, doesn't switch it off.
    CHECK(OnServer() == HoleNotesAPI::Notes{{2, "Water on 2", true}, {3, "Water on 3", false}});
    Enter(0, 2, 2, 4);
    GoTo(2);
    CHECK(!Shows("Water"));
}

TEST_CASE_FIXTURE(NotesTest, "A note still reminds when the network comes back at its hole")
{
    WriteElsewhere(2, "Water on 2");
    // Only the notes can't be fetched. When they arrive, the panel must show the reminder without
    // another GoTo.
    Server.Disconnect("GET holenotes");
    Panel->Init(Round()->CourseId());
    GoTo(2);
    CHECK(!Shows("Water"));
    Server.Restore("GET holenotes");
    Api::Connection::OnBack()();
    CHECK(Sees("Water on 2"));
}
