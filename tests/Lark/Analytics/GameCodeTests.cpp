/*
 * Joins a game by its code and opens two links that carry its codes, then searches developer.log
 * and the captured log for them. The expected entries are looked for first, so that an empty log
 * can't pass for a discreet one.
 */
#include "Backend/Database.h"
#include "Lark/AppTest.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Shell/Navigation/DeeplinkManager.h"
#include "Stage/Resources.h"

using namespace Lark;
namespace GameManager = GameSession::GameManager;

TEST_CASE_FIXTURE(Testing::AppTest, "The code that lets a golfer into a game reaches neither analytics nor the log")
{
    SignIn("elsa.norrman");
    auto const game = Server.Db().SelectOne(
        "SELECT Id, JoinCode, ViewCode FROM Games WHERE CreatorId = ? ORDER BY Id", Server.UserId("henrik.sandell"));
    auto const code = game.Text("JoinCode");
    // The first try has to fail, so that the code also goes through the handling of a failed
    // request. After Restore the same code, still in the field, lets the golfer in.
    Server.Fail("game/code:*");
    Open("/playgolfmenu");
    Tap("Join with a code");
    Type("Game code", code);
    PressReturn();
    Settle();
    Server.Restore();
    Tap("Join game");
    CHECK(WaitUntil([&] { return GameManager::Current()->Id() == game.Int("Id"); }));
    Open("/gamesetup/sharegame/" + code + "/" + game.Text("ViewCode"));
    Settle();
    Services::Need<Shell::DeeplinkManager>().OnDeeplink("corvelapp://leaderboards/link/" + game.Text("ViewCode"));
    Settle();

    auto const events = Stage::Resources::Read(Services::Need<AppConfig>().CachingSettings.DataPath("developer.log"));
    CHECK(events.find("LoadById") != std::string::npos);
    CHECK(events.find("DeeplinkOpened") != std::string::npos);
    CHECK(HasLogged("game/code:"));
    for (auto const& secret : {code, game.Text("ViewCode")}) {
        CHECK_MESSAGE(events.find(secret) == std::string::npos, events);
        CHECK_FALSE(HasLogged(secret));
    }
}
