/*
 * Moves players between the pool and the two sides of a team event, and renames a side. An edit
 * changes the event on the device first, where SideOf reads it, and reaches the server later,
 * through Done or after a reload. The tests look at both ends, also when the network fails or the
 * application restarts in between.
 */
#include "Lark/Tournaments/EventTest.h"

#include "Backend/Database.h"
#include "Core/DateTime.h"
#include "Lark/GameSession/Services/RvBService.h"
#include "Stage/Node.h"

using namespace Lark;

namespace {

struct SidesTest : Tournaments::EventTest {
    void OpenSides()
    {
        Open("/rvb/landingpage");
        TapNode("Teams");
        Settle();
    }
    // Reads the device's copy of the event. An unknown last name gives an empty TeamInfo instead
    // of a failure.
    Game::TeamInfo SideOf(std::string const& lastName) const
    {
        for (auto const& player : Events.CurrentSuperGameEvent()->Players) {
            if (player->LastName == lastName)
                return player->SuperTeam;
        }
        return {};
    }
};

}

TEST_CASE_FIXTURE(SidesTest, "Players go from the pool to a side, across and back, and all is sent at the end")
{
    MakeEvent(/*playerCount=*/2);
    AddEventRound();
    OpenSides();
    int const sent = Server.Count("PATCH game/*");
    // One tap moves one player, and Order follows the taps: the guest goes first and gets 1, the
    // next player 2.
    for (int count = 0; count < 2; ++count) {
        TapNode("Pool/ToRed");
        Settle();
    }
    CHECK(SideOf("1").Order == 1);
    CHECK(SideOf("Lindqvist").Order == 2);

    Tap("Nora");
    Tap("Return to the pool");
    Settle();
    CHECK(SideOf("Lindqvist").Id == 0);
    Tap("Guest");
    CHECK_FALSE(Shows("Move to the red team"));
    Tap("Move to the blue team");
    Type("Team Blues", "Eagles");
    CHECK(Server.Count("PATCH game/*") == sent);

    Tap("Done");
    Settle();
    auto const event = LoadEvent("Spring Cup");
    CHECK(event->SuperTeams.back()->Name() == "Eagles");
    CHECK(SideOf("1").Id == event->SuperTeams.back()->Id);
}

TEST_CASE_FIXTURE(SidesTest, "Nobody changes sides once there are scores")
{
    LoadEvent("Friends' Cup");
    OpenSides();
    Tap("Nora");
    Tap("Move to the blue team");
    CHECK(Sees("Nobody can change teams"));
    CHECK(SideOf("Lindqvist").Id == 1);
}

TEST_CASE_FIXTURE(SidesTest, "Moves outlast a reload and a failure, which shows")
{
    auto const id = MakeEvent(/*playerCount=*/2)->Id();
    AddEventRound();
    OpenSides();
    TapNode("Pool/ToRed");
    Settle();
    SetFocus(false);
    // Coming back after two minutes away reloads the event. The move is still there and no longer
    // unsent, though Done wasn't tapped.
    AdvanceClock(TimeSpan::FromSeconds(120));
    SetFocus(true);
    Settle();
    CHECK(SideOf("1").Id == 1);
    CHECK_FALSE(Events.HasUnsentEdits());

    TapNode("Pool/ToBlue");
    Server.Disconnect("game/*");
    Tap("Done");
    Tap("OK");
    // Await gives an error here: the refresh fails as well and shows its own message, which the
    // second OK closes. The move stays on the device.
    CHECK(Await(Events.Refresh(/*forceSync=*/false)));
    Tap("OK");
    CHECK(SideOf("Lindqvist").Id == 2);

    Events.Clear();
    Server.Restore();
    Open("/rvb/landingpage/" + std::to_string(id));
    CHECK(Sees("Ready"));
    CHECK_FALSE(Events.HasUnsentEdits());
}

TEST_CASE_FIXTURE(SidesTest, "Without a network a look at the sides is no error, and a new name outlives the program")
{
    LoadEvent("Friends' Cup");
    OpenSides();
    Server.Disconnect("game/*");
    Tap("Done");
    Settle();
    CHECK_FALSE(Shows("OK"));
    CHECK_FALSE(Events.HasUnsentEdits());

    OpenSides();
    Tap("icon:edit");
    Type(" Eagles");
    Tap("Done");
    Tap("OK");
    Server.Restore();
    // Done failed, so the name has to survive on the device and go to the server after the
    // restart.
    Restart();
    Settle();
    CHECK(Server.Db().SelectText("SELECT Record FROM Games WHERE Id = ?", IdOf("Friends' Cup")).find("Eagles")
        != std::string::npos);
}

TEST_CASE_FIXTURE(SidesTest, "A player who is leaving the pool takes no second tap")
{
    MakeEvent(/*playerCount=*/2);
    AddEventRound();
    OpenSides();
    // Taken before the first tap: the second must hit this spot while the player is still leaving,
    // hence no Settle between them.
    auto const blue = FindNode("Pool/ToBlue")->WorldRect().Center();
    TapNode("Pool/ToRed");
    Tap(blue);
    Settle();
    CHECK(SideOf("1").Id == 1);
    CHECK(Shows("Player pool (1)"));
}
