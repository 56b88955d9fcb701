#include "Backend/Database.h"
#include "Lark/GameSession/Services/GameManager.h"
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

    static bool NamesGame(Shell::RouteObject const& route)
    {
        return std::ranges::any_of(std::array{":roundid", ":gameid", ":eventid", ":viewcode"},
            [&](auto const parameter) { return route.Path.find(parameter) != std::string::npos; });
    }
};

}

TEST_CASE_FIXTURE(WayBackTest, "Whoever follows a link to another game finds the page as it was on the way back")
{
    auto const otherRound =
        Server.Db().SelectText("SELECT max(RoundId) AS Id FROM PlayedRounds WHERE UserId = ? AND GameId NOT IN (SELECT "
                               "GameId FROM PlayedRounds WHERE UserId = ?)",
            Server.UserId("henrik.sandell"), Me);
    int pageCount = 0;
    auto const visit = [&](Shell::RouteObject const& route, std::string const& uri) {
        CAPTURE(uri);
        REQUIRE(Prepare(route));
        Shell::Router::Next(uri);
        Settle();
        Shell::PopupManager::Hide();
        Settle();
        if (OpenRoute() != uri) // An old name of another page.
            return;
        ++pageCount;
        auto const before = Describe();
        for (bool const isByKey : {false, true}) {
            CAPTURE(isByKey);
            Open("corvelapp://leaderboards/" + otherRound);
            Settle();
            REQUIRE(GameManager::CurrentRoundId() == std::stoll(otherRound));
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
        if (!isEnterScore && (!worksOnGame || NamesGame(route)))
            continue;
        visit(route, UriOf(route));
        if (auto const mode = route.Path.find(":mode"); mode != std::string::npos && mode + 5 == route.Path.size())
            visit(route, route.Path.substr(0, mode) + "wizard");
    }
    CHECK(pageCount > 40);
}
