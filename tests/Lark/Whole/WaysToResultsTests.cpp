/*
 * Checks the taps to goals, played rounds, statistics and shared scorecards. The first list works
 * with rounds already in the database, the second with a round played here. Most expected routes
 * are put together from known ids, so a page opened for the wrong golfer, course or round fails
 * the test.
 */
#include "Backend/Database.h"
#include "Lark/Results/BoardTest.h"
#include "Lark/Whole/Ways.h"

using namespace Lark;

TEST_CASE_FIXTURE(Results::BoardTest, "Taps lead to the histories, the results of a round and the statistics")
{
    Server.Disconnect("GET static/tiles/*/*/*/*");
    auto const me = std::to_string(Me);
    auto const henrik = std::to_string(Server.UserId("henrik.sandell"));
    auto const course =
        Server.Db().SelectText("SELECT CourseId FROM PlayedRounds WHERE UserId = ? AND HolesPlayed > 0", Me);
    // The best round isn't known beforehand, so its id is matched as digits while the golfer's id
    // has to be exact.
    Follow(*this,
        {
            {"", {"#GoalTile"}, "/stats/" + me + "/goals/-"},
            {"/profile/" + henrik, {"#RoundsCount"}, "/profile/" + henrik + "/playedrounds/all"},
            {"back", {"See all statistics"}, "/statistics/" + henrik + "/profile/0/primary"},
            {"", {"#AllTimeBest"}, R"(/roundsummaryview/\d+/)" + henrik},
            {"/profile/" + me, {"#StatsSettings"}, "/settings/roundid/statistic"},
            {"/courses/show/" + course, {"#AllRounds"}, "/courses/playedrounds/bycourse/" + course},
            {"back", {"See all statistics"}, "/statistics/" + me + "/course/" + course + "/primary"},
        });

    // Gives the second list a round of its own, whose id is read once the scores are in.
    Begin({.Players = 1});
    Enter(0, 1, 18, 5);
    auto const round = std::to_string(Round()->Id());
    Follow(*this,
        {
            {"/roundsummaryview/" + round + "/" + me, {"#Share"}, "/round/sharescorecard/" + round},
            {"back", {"#ShareCard"}, "/scorecard/" + me + "/" + round + "/false/false"},
            {"back", {"#Chart"}, "/roundsummarystatistics/" + me + "/round/" + round + "/primary"},
            {"", {"icon:share"}, "/scorecard/" + me + "/" + round + "/false/false"},
            {"/roundsummaryview/" + round + "/" + me, {"#Leaders"}, "/leaderboards/" + round + "/" + me},
            {"", {"#Statistics"}, "/statistics/" + me + "/round/" + round + "/primary"},
        });
}
