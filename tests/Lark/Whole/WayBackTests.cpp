/*
 * Checks that going back restores the page together with the game, round, group and event behind
 * it, after a link has made another game current. The first test walks the route table with the
 * help of Tour and compares a description taken before the link with one taken after the return.
 * The others cover what may happen to the game in the meantime: the server gives it new ids, or it
 * is deleted.
 */
#include "Backend/Database.h"
#include "Lark/GameSession/RoundTest.h"
#include "Lark/GameSession/Services/RvBService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Whole/Tour.h"

using namespace Lark;

namespace {

namespace GameManager = GameSession::GameManager;

struct WayBackTest : Testing::Tour {
    // Of the page and what it works on.
    std::string Describe()
    {
        auto const route = OpenRoute();
        auto const shown =
            route.starts_with("/legacyroundsummary") ? "" : Screen(); // That greets differently each time.
        return fmt::format("{}: game {}, round {}, group {}, event {}\n{}", route, GameManager::Current()->Id(),
            GameManager::CurrentRoundId(), GameManager::CurrentGroupId(), Events.CurrentSuperGameEvent()->Id(), shown);
    }

    void FollowLink() // To a round of others.
    {
        // Picks a game that the signed-in golfer hasn't played in, so that following the link has
        // to replace the current game.
        auto const round =
            Server.Db().SelectText("SELECT max(RoundId) AS Id FROM PlayedRounds WHERE UserId = ? AND GameId NOT IN "
                                   "(SELECT GameId FROM PlayedRounds WHERE UserId = ?)",
                Server.UserId("henrik.sandell"), Me);
        Open("corvelapp://leaderboards/" + round);
        Settle();
        // Without this, a link that changed nothing would let the comparison after the way back
        // succeed for no reason.
        REQUIRE(GameManager::CurrentRoundId() == std::stoll(round));
    }

    static bool NamesGame(Shell::RouteObject const& route)
    {
        // Looks for the placeholders, so it needs the path from the route table and not a filled
        // URI.
        return std::ranges::any_of(std::array{":roundid", ":gameid", ":eventid", ":viewcode"},
            [&](auto const parameter) { return route.Path.find(parameter) != std::string::npos; });
    }
};

}

TEST_CASE_FIXTURE(WayBackTest, "Whoever follows a link to another game finds the page as it was on the way back")
{
    int pageCount = 0;
    auto const visit = [&](Shell::RouteObject const& route, std::string const& uri) {
        CAPTURE(uri);
        REQUIRE(Prepare(route));
        Shell::Router::Next(uri);
        Settle();
        // A popup that the page opens by itself would otherwise get into the description.
        Shell::PopupManager::Hide();
        Settle();
        if (OpenRoute() != uri) // An old name of another page.
            return;
        ++pageCount;
        auto const before = Describe();
        // The first pass taps the button on the page and the second presses the back key. The
        // second starts from the page that the first has returned to.
        for (bool const isByKey : {false, true}) {
            CAPTURE(isByKey);
            FollowLink();
            isByKey ? PressBack() : TapNode("BackButton");
            Settle();
            CHECK(Describe() == before);
        }
        Shell::Router::Default();
        Settle();
    };
    for (auto const& route : Routes) {
        bool const isEnterScore = route.Path.starts_with("/enterscore"); // Which a leaderboard usually replaces.
        bool const worksOnGame = route.IsGameView || route.Path.starts_with("/selectcourse");
        // What remains are pages that work on the current game without naming it in their URI, so
        // the URI alone can't bring the right one back. Score entry is taken in although its route
        // has a round id.
        if (!isEnterScore && (!worksOnGame || NamesGame(route)))
            continue;
        visit(route, UriOf(route));
        // The parameter has 5 characters, so the sum equals the size only if the path ends with
        // it; ":modeslot" doesn't count. Such a page is visited a second time in its wizard mode.
        if (auto const mode = route.Path.find(":mode"); mode != std::string::npos && mode + 5 == route.Path.size())
            visit(route, route.Path.substr(0, mode) + "wizard");
    }
    // Pages that end on a different route return early without being counted, so this keeps the
    // test from passing with hardly a page checked.
    CHECK(pageCount > 40);
}

TEST_CASE_FIXTURE(GameSession::RoundTest, "The way back leads to a new round also once the server has given it its ids")
{
    auto const other = Server.Db().SelectText("SELECT max(RoundId) AS Id FROM PlayedRounds WHERE UserId = ?", Me);
    // Keeps the new game from reaching the server, which leaves it with the negative id required
    // below.
    Server.Disconnect("PATCH game/*");
    Make(Game::GameFormat::StablefordIndividual, 2);
    Open("/groupmanagement/wizard");
    Settle();
    REQUIRE(Current->Id() < 0);
    Server.Restore();
    Open("corvelapp://leaderboards/" + other);
    Settle();
    REQUIRE(GameManager::CurrentRoundId() == std::stoll(other));
    // The ids have changed while the page was in the history, so going back has to find the game
    // by more than its old id.
    REQUIRE(Current->Id() > 0);

    PressBack();
    Settle();
    CHECK(OpenRoute() == "/groupmanagement/wizard");
    CHECK(GameManager::Current() == Current);
    CHECK(GameManager::CurrentRound() == Round());
    CHECK(GameManager::CurrentGroup() == Group());
}

TEST_CASE_FIXTURE(WayBackTest, "The way back to a game that is gone leads home, with a word")
{
    // The test runs anew for each subcase, and the steps at the end apply to all of them.
    SUBCASE("Deleted on the server")
    {
        auto const game = MakeTournament(Game::GameFormat::StablefordIndividual, 4);
        Open("/multiround/groupslist");
        Settle();
        FollowLink();
        // Set after the link has been followed, so that just the way back meets the 404.
        Server.Fail("GET game/" + std::to_string(game->Id()), {.Status = 404});
    }
    SUBCASE("Deleted on this phone, before the server had it")
    {
        Open("/multiround/create");
        Type("Tournament name", "Autumn Cup");
        Tap("Next");
        Settle();
        auto const id = GameManager::Current()->Id();
        // A negative id shows that the server hasn't got the game yet.
        REQUIRE(id < 0);
        FollowLink();
        Services::Need<GameSession::GameService>().Sync.Forget(id);
    }
    SUBCASE("Deleted on this phone, while it was open")
    {
        auto const game = MakeTournament(Game::GameFormat::StablefordIndividual, 4);
        Open("/multiround/groupslist");
        Settle();
        Open("/openrounds");
        Settle();
        Services::Need<GameSession::GameService>().Sync.Forget(game->Id());
    }
    PressBack();
    CHECK(Sees("Game no longer available"));
    CHECK(OpenRoute() == "/landingpage");
    CHECK(GameManager::Current()->Id() == 0);
}
