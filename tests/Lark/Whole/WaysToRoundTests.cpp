// The screens around a running round, reached by tapping. Setup/WholeSetupTests.cpp has the way to a new one.
#include "Lark/Base/ServerTime.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/GameSession/RoundTest.h"
#include "Lark/Whole/Ways.h"

using namespace Lark;
using GameSession::RoundTest;
namespace GameManager = GameSession::GameManager;

// Starts a round, leaves it for the home page and then taps through what surrounds it: open
// rounds, score entry, settings, setup, players and groups. Most steps go on from the screen
// before, so a change to one may shift the starting point of those after it. Afterwards the same
// round is watched instead of played, which leads to its info page.
TEST_CASE_FIXTURE(RoundTest, "Taps lead from the home page to every screen of a running round")
{
    Server.Disconnect("GET static/tiles/*/*/*/*");
    Start(Game::GameFormat::StrokePlayIndividual, 2);
    Game::GameTimeUtils::SetDateForRound(*Current, Round(), ServerTime::Time().AddDays(-1)); // It was left open.
    // Brings the app back home, where the first way expects the play button.
    REQUIRE(!Await(GameManager::Exit({.RouteToLandingPage = true, .ForceRefreshTheGame = true})));
    Testing::Follow(*this,
        {
            {"", {"#PlayButton"}, "/openrounds"},
            {"", {"Join with a code"}, "/joingame"},
            {"", {"#BackButton", "Saturday"}, "/enterscore/\\d+"},
            {"", {"#SettingsTab"}, "/settings/\\d+"},
            {"", {"#Share"}, "/gamesetup/sharegame/\\w+/\\w+"},
            {"back", {"#Statistics"}, "/settings/roundid/statistic"},
            {"back", {"#CourseSetup", "Not now"}, "/coursesetup/edit"}, // The phone's location is off.
            {"", {"Done", "#GameSetup"}, "/gamesetup/edit"},
            {"", {"#SideFormat"}, "/gamesetup/gameformat/list/side"},
            {"", {"Stableford"}, "/gamesetup/gameformat/settings/side/3"},
            {"back", {"#BackButton", "#Contests"}, "/gamesetup/contests/setup"},
            {"back", {"#Players"}, "/groupmanagement/edit"},
            {"", {"Group settings", "#ActiveGroup"}, "/groupselection/edit"},
            {"", {"icon:edit"}, "/gamesetup/groups/addplayer/\\d+"},
            {"", {"Add temporary player"}, "/gamesetup/groups/addtemp/\\d+"},
            {"back", {"Done", "Join group"}, "/groupmanagement/edit"},
            {"", {"#GameSetup"}, "/gamesetup/edit"},
            {"", {"Done", "#Players"}, "/groupmanagement/edit"},
            {"", {"Done", "#ScoreTab"}, "/enterscore/\\d+"},
        });

    // Set after the other ways, which need a player's rights to score and edit. The last of them
    // has ended on score entry, and the tabs are tapped from there.
    GameManager::SetIsSpectating(true);
    Testing::Follow(*this, {{"", {"#LeadersTab", "#InfoTab"}, "/gameinfo/\\d+"}});
}
