#include "Lark/Tournaments/EventTest.h"

#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/RvBService.h"

using namespace Lark;
using Tournaments::EventTest;
namespace GameManager = GameSession::GameManager;

TEST_CASE_FIXTURE(
    EventTest, "A tournament needs a name, stays on the phone while it is set up, and is dropped on the way back")
{
    Open("/multiround/create");
    Tap("Next");
    CHECK(Sees("Please enter a name."));
    Type("Tournament name", "Autumn");
    CHECK(Gone("Please enter a name."));
    Tap("Next");
    REQUIRE(Sees("Describe it"));
    auto const game = GameManager::Current();

    Tap("icon:arrow_back");
    TapNode("Field");
    Type(" Cup");
    Tap("Next");
    REQUIRE(Sees("Describe it"));
    Settle();
    CHECK(GameManager::Current() == game);
    CHECK(game->Name() == "Autumn Cup");
    CHECK(Server.Count("PATCH game/*") == 0);

    Tap("icon:arrow_back");
    REQUIRE(Sees("Name your tournament"));
    PressBack();
    CHECK(OpenRoute() == "/landingpage");
    CHECK(GameManager::Current()->Id() == 0);
}

TEST_CASE_FIXTURE(EventTest, "A new event is made once, renamed on a second pass, and deleted on the way back")
{
    LoadEvent("Friends' Cup"); // Must not be taken for the new one.
    Open("/rvb/create");
    Type("Tournament name", "Autumn");
    Server.Fail("PATCH game/*");
    Tap("Next");
    Tap("OK");
    Server.Restore();
    Tap("Next");
    REQUIRE(Sees("Describe it"));
    auto const id = IdOf("Autumn");
    CHECK(id > 0);
    CHECK(IdOf("Friends' Cup") > 0);

    Tap("icon:arrow_back");
    TapNode("Field");
    Type(" Cup");
    Tap("Next");
    REQUIRE(Sees("Describe it"));
    CHECK(IdOf("Autumn Cup") == id);

    Tap("icon:arrow_back");
    REQUIRE(Sees("Name your tournament"));
    Tap("icon:arrow_back");
    Settle();
    CHECK(IdOf("Autumn Cup") == 0);
    CHECK(Events.CurrentSuperGameEvent()->Id() == 0);
}

TEST_CASE_FIXTURE(EventTest, "A new event ends on its page, which adds the first round")
{
    Open("/rvb/create");
    Type("Tournament name", "Autumn Cup");
    Tap("Next");
    Type("Rules, prizes", "Losers <b>cook");
    Tap("Next");
    REQUIRE(Sees("Your tournament is ready"));
    Tap("Set up the first round");
    Settle();
    auto const event = LoadEvent("Autumn Cup");
    CHECK(event->IsConfigured());
    CHECK(event->Description() == "Losers <b>cook");
    CHECK(event->Children.size() == 1);
    CHECK(GameManager::Current()->Parent.Id == event->Id());
}

TEST_CASE_FIXTURE(EventTest, "An answer of the server leaves a description that is being typed")
{
    auto const game = Load("Order of Merit");
    Open("/multiround/description");
    Type("Two rounds", " Best two count. ");
    REQUIRE_FALSE(Await(GameManager::ForceRefreshCurrentGame()));
    Settle();
    Tap("Done");
    CHECK(Sees("Best two count"));
    CHECK(OpenRoute() == "/multiround/landingpage");
    CHECK(game->Description().find("Best two count") != std::string::npos);
}
