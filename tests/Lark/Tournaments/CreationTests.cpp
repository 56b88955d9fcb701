/*
 * Walks through the pages on which tournaments and events are set up, tapping and typing as a
 * golfer would. The results are read from the page, from the game or event in memory, and from the
 * test server by name. Tests that go back and forth compare ids or objects, to tell a change to
 * the same game from a second one. Settle stands where a page must come to rest before it is
 * looked at.
 */
#include "Lark/Shell/TriggersAPI.h"
#include "Lark/Tournaments/EventTest.h"

#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/RvBService.h"

using namespace Lark;
using Tournaments::EventTest;
namespace GameManager = GameSession::GameManager;

namespace {

// Shared steps for the two ways in from the play menu: Begin leads past name and description, and
// AddTwoRounds goes on from the page that this opens.
struct PlayMenuTest : EventTest {
    void Begin(int page, std::string_view button)
    {
        BeginFromPlayMenu(page, button);
        // The unclosed tag is deliberate: the tests that use this expect the description back
        // letter for letter.
        Type("Rules, prizes", "Losers <b>cook");
        Tap("Next");
    }

    void AddTwoRounds()
    {
        // The button has another label once there is a round, so each pass needs its own.
        for (auto const* const button : {"Set up the first round", "Add round"}) {
            Tap(button);
            REQUIRE(Sees("When do you tee off?"));
            // Goes through the pages until one shows Done. Where there is no Next, a format must
            // be chosen first, so Foursome is tapped. Settling before each look keeps the loop
            // from judging a page that is still changing.
            for (Settle(); !Shows("Done"); Settle())
                Tap(Shows("Next") ? "Next" : "Foursome");
            Tap("Done");
            Settle();
        }
        CHECK(Sees("Round 2"));
    }
};

}

TEST_CASE_FIXTURE(
    EventTest, "A tournament needs a name, stays on the phone while it is set up, and is dropped on the way back")
{
    Open("/multiround/create");
    Tap("Next");
    CHECK(Sees("Please enter a name."));
    Type("Tournament name", "Autumn");
    CHECK(Gone("Please enter a name."));
    Tap("Next");
    REQUIRE(Sees("Description"));
    // Kept to show further down that the second pass changes this same object and makes no new
    // one.
    auto const game = GameManager::Current();

    Type("Rules, prizes", "Losers cook");
    Tap("icon:arrow_back");
    TapNode("Field");
    // Typing adds to the name that is already in the field, so "Autumn" becomes "Autumn Cup".
    Type(" Cup");
    Tap("Next");
    REQUIRE(Sees("Description"));
    Settle();
    CHECK(Shows("Losers cook"));
    CHECK(GameManager::Current() == game);
    CHECK(game->Name() == "Autumn Cup");
    // The new name must not have been sent, as the tournament is still only on the phone.
    CHECK(Server.Count("PATCH game/*") == 0);

    Tap("icon:arrow_back");
    REQUIRE(Sees("Name your tournament"));
    PressBack();
    CHECK(OpenRoute() == "/landingpage");
    CHECK(GameManager::Current()->Id() == 0);

    Open("/multiround/create");
    Type("Tournament name", "Winter Cup");
    Tap("Next");
    REQUIRE(Sees("Description"));
    CHECK_FALSE(Shows("Losers cook"));
}

TEST_CASE_FIXTURE(EventTest, "A new event is made once, renamed on a second pass, and deleted on the way back")
{
    LoadEvent("Friends' Cup"); // Must not be taken for the new one.
    Open("/rvb/create");
    Type("Tournament name", "Autumn");
    // With this request failing, Next ends in a message that OK closes. After Restore, a second
    // Next must get through to the description.
    Server.Fail("PATCH game/*");
    Tap("Next");
    Tap("OK");
    Server.Restore();
    Tap("Next");
    REQUIRE(Sees("Description"));
    auto const id = IdOf("Autumn");
    CHECK(id > 0);
    CHECK(IdOf("Friends' Cup") > 0);

    Type("Rules, prizes", "Losers cook");
    Tap("icon:arrow_back");
    TapNode("Field");
    Type(" Cup");
    Tap("Next");
    REQUIRE(Sees("Description"));
    CHECK(Sees("Losers cook"));
    // The same id under the new name shows that the event was renamed and not made again.
    CHECK(IdOf("Autumn Cup") == id);

    Tap("icon:arrow_back");
    REQUIRE(Sees("Name your tournament"));
    Tap("icon:arrow_back");
    Settle();
    // IdOf gives 0 for a name that is no longer found.
    CHECK(IdOf("Autumn Cup") == 0);
    CHECK(Events.CurrentSuperGameEvent()->Id() == 0);
}

TEST_CASE_FIXTURE(PlayMenuTest, "A tournament of two rounds is made from the play menu")
{
    Begin(/*page=*/1, "Set up a tournament");
    Tap("Stableford");
    TapNode("SelectButton");
    TapNode("DoneButton");
    AddTwoRounds();
    // Starts the app anew before loading, so that the checks don't rest on the pages just left.
    Restart();
    auto const game = Load("Autumn Cup");
    CHECK(game->Description() == "Losers <b>cook");
    CHECK(game->Rounds.size() == 2);
}

TEST_CASE_FIXTURE(PlayMenuTest, "An event of two rounds is made from the play menu")
{
    Begin(/*page=*/2, "Set up a team event");
    AddTwoRounds();
    auto const event = LoadEvent("Autumn Cup");
    CHECK(event->IsConfigured());
    CHECK(event->Description() == "Losers <b>cook");
    CHECK(event->Children.size() == 2);
}

TEST_CASE_FIXTURE(EventTest, "An answer of the server leaves a description that is being typed")
{
    auto const game = Load("Order of Merit");
    Open("/multiround/description");
    Type("Two rounds", " Best two count. ");
    // Refreshes while the typed words are not yet saved; the server's older description must not
    // replace them. Await returns an error, or nothing on success.
    REQUIRE_FALSE(Await(GameManager::ForceRefreshCurrentGame()));
    Settle();
    Tap("Done");
    CHECK(Sees("Best two count"));
    CHECK(OpenRoute() == "/multiround/landingpage");
    CHECK(game->Description().find("Best two count") != std::string::npos);
}

TEST_CASE_FIXTURE(EventTest, "A tournament is renamed from its menu, and its page has nothing behind it afterwards")
{
    auto const id = Load("Order of Merit")->Id();
    Open("/multiround/landingpage");
    Tap("icon:more_vert");
    Tap("Rename");
    TapNode("Field");
    Type(" 2027");
    Tap("Next");
    REQUIRE(Sees("Add round"));
    CHECK(IdOf("Order of Merit 2027") == id);
    CHECK(FindNode("LeaveButton"));
}

TEST_CASE_FIXTURE(EventTest, "The maker of a first event is shown around its page")
{
    // Switches on the trigger for the tour; the last line checks that finishing the tour uses it
    // up.
    Shell::TriggersAPI::SetDeveloperTrigger(Shell::TriggerKeys::RedvsBlue);
    Open("/rvb/create");
    Type("Tournament name", "Autumn Cup");
    Tap("Next");
    REQUIRE(Sees("Description"));
    Tap("Next");
    Tap("Set up the first round");
    for (Settle(); !Shows("Done"); Settle())
        Tap(Shows("Next") ? "Next" : "Foursome");
    Tap("Done");
    // The first two steps are left with Next, and the third ends the tour with Done.
    for (auto const* const counter : {"1/3", "2/3"}) {
        CHECK(Sees(counter));
        Tap("Next");
    }
    CHECK(Sees("Set up the matches"));
    Tap("Done");
    // The block on input may outlast the tap, so this waits for it to go.
    CHECK(WaitUntil([&] { return !FindNode("InputBlock"); }));
    CHECK_FALSE(Shell::TriggersAPI::HasTrigger(Shell::TriggerKeys::RedvsBlue));
}
