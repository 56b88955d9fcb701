// A golfer on a course without a network, whose phone starts the application anew.
#include "Core/Json.h"
#include "Device/Clock.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/TestGame.h"
#include "Lark/AppTest.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Social/Services/CommunityAPI.h"

using namespace Lark;
using namespace Lark::Testing;
namespace GameManager = GameSession::GameManager;

namespace {

// Nora has played two holes, and the server has them.
struct NoCoverageTest : AppTest {
    // Signs in as a member initialiser, so the golfer is known before the constructor's body makes
    // a game for them.
    int64_t const Nora = SignIn();
    int64_t GameId = 0;
    std::string Route;

    NoCoverageTest()
    {
        auto const game = MakeTestGame(Nora);
        game->Rounds.front()->SetStartTime(Device::Clock::Get().UtcNow());
        GameManager::SetGame(game, game->Rounds.front(), game->Groups.front(), /*invokeEvents=*/true);
        game->SetIsConfigured(true);
        Settle();
        // Kept apart from the game object, since after a restart the tests find the round again by
        // its id and route.
        GameId = game->Id();
        Route = "/enterscore/" + std::to_string(GameManager::CurrentRoundId());
        Open(Route);
        EnterScore(*game, Nora, /*hole=*/1, /*strokes=*/5);
        EnterScore(*game, Nora, /*hole=*/2, /*strokes=*/6);
        Settle();
        // No game may be left waiting to be sent. Otherwise the phone could hold the round for
        // that reason, and the tests would prove nothing about a round that the server already
        // has.
        REQUIRE(Services::Need<GameSession::GameService>().LocalEventStore.GetLocalGames().empty());
    }

    void RestartOffline()
    {
        // The connection goes first, so that the new start can't fetch anything.
        Server.Disconnect();
        Restart();
    }
    // Gives the error, or null if the game could be loaded. A test that expects the round to be
    // gone therefore checks that there is one.
    ErrorPtr Load()
    {
        return Await(GameManager::LoadById(std::to_string(GameId), GameSession::GameIdType::Event)).Error();
    }
};

}

TEST_CASE_FIXTURE(NoCoverageTest, "A running round goes on after a restart without a network")
{
    SUBCASE("on the restored screen") { RestartOffline(); }
    SUBCASE("from the home page, when the screen is forgotten")
    {
        // After half an hour the restart opens the home page instead of the last screen, and the
        // round is reached through its card.
        AdvanceClock(TimeSpan::FromMinutes(30));
        RestartOffline();
        REQUIRE(OpenRoute() == "/landingpage");
        Tap("Saturday");
        Settle();
    }
    REQUIRE(OpenRoute() == Route);
    // Holes 1 and 2 have scores, so play goes on at hole 3. The score given there without a
    // network is the third that the server must have in the end.
    CHECK(GameManager::CurrentHole() == 3);

    EnterScore(*GameManager::Current(), Nora, /*hole=*/3, /*strokes=*/4);
    Server.Restore();
    Restart();
    auto const answer = Server.Send("nora.lindqvist", "GET 3/game/" + std::to_string(GameId) + "?playedHoles=True");
    CHECK(Json::Read<Game::GameEventPtr>(answer).Value()->PlayedHoles.size() == 3);
}

TEST_CASE_FIXTURE(NoCoverageTest, "The phone keeps no round that is over, deleted or another golfer's")
{
    SUBCASE("ended") { Await(GameManager::Exit({.EndGame = true, .RouteToLandingPage = true})); }
    SUBCASE("deleted here")
    {
        Await(GameManager::Exit({.RouteToLandingPage = true}));
        Await(Services::Need<Results::UserRoundsService>().DeleteGame(GameId, /*deleteForAll=*/true, 0));
    }
    SUBCASE("deleted on another phone")
    {
        Await(GameManager::Exit({.RouteToLandingPage = true}));
        Server.Send("nora.lindqvist", "DELETE 3/game/" + std::to_string(GameId));
        // Loading while there is still a network lets the phone learn of the deletion. The load at
        // the end, without one, shows that no copy was left behind.
        CHECK(Load());
    }
    SUBCASE("signed out")
    {
        SignOut();
        SignIn("henrik.sandell");
    }
    RestartOffline();
    CHECK(Load());
}

TEST_CASE_FIXTURE(NoCoverageTest, "Friends are known after a restart without a network, and fetched once it is back")
{
    auto const henrik = Server.UserId("henrik.sandell");
    RestartOffline();
    CHECK(Social::CommunityAPI::IsFriend(henrik));
    Open("/gamesetup/groups/addplayer/" + std::to_string(GameManager::CurrentGroupId()));
    CHECK(Sees("Amina Yusuf"));

    // Sent for Henrik while the phone is still offline, so Lark hasn't heard of it when the
    // connection returns.
    Server.Send("henrik.sandell", "POST 2/user/me/relationship/" + std::to_string(Nora) + "/remove");
    Server.Restore();
    CHECK(!Await(Social::CommunityAPI::UserCommunityByID(Nora)).HasError());
    CHECK(!Social::CommunityAPI::IsFriend(henrik));
}
