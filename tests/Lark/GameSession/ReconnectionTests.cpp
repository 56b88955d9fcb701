#include "Backend/Database.h"
#include "Lark/GameSession/RoundTest.h"

namespace Lark::GameSession {

using Game::GameFormat::StrokePlayIndividual;

TEST_CASE_FIXTURE(RoundTest, "Scores entered without a network are sent as soon as it is back")
{
    Start(StrokePlayIndividual, 2);
    Server.Disconnect();
    Enter(0, 1, 2, 4);
    Wait(10);
    REQUIRE(Games.LocalEventStore.GetLocalGames().size() == 1);
    SUBCASE("in the round") {}
    SUBCASE("on the home page")
    {
        GameManager::Clear();
        Open("/landingpage");
    }
    Server.Restore();
    CHECK(WaitUntil([&] { return Games.LocalEventStore.GetLocalGames().empty(); }));
}

TEST_CASE_FIXTURE(RoundTest, "A session that ends during a round leads to the sign-in, and the scores wait for it")
{
    Start(StrokePlayIndividual, 2);
    Server.Fail("PATCH game/*/playedholes", {.Status = 401});
    Enter(0, 1, 1, 4);
    CHECK(IsSignedIn()); // The server has been asked, and knows the session.
    Server.Restore();

    Server.Db().Execute("DELETE FROM Sessions");
    Enter(0, 2, 2, 4);
    CHECK(Sees("You are signed out"));
    CHECK(OpenRoute() == "/main");
    Tap("OK");
    SignIn();
    CHECK(WaitUntil([&] { return Games.LocalEventStore.GetLocalGames().empty(); }));
    CHECK(Server.Db().SelectInt("SELECT count(*) FROM Games WHERE Id = ?", Current->Id()) == 1);
}

TEST_CASE_FIXTURE(RoundTest, "A game with a score is sent, although the last page of its set-up was never left")
{
    Start(StrokePlayIndividual, 1);
    Current->SetIsConfigured(false);
    Enter(0, 1, 1, 4);
    CHECK(Current->IsConfigured());
    CHECK(Games.LocalEventStore.GetLocalGames().empty());
}

}
