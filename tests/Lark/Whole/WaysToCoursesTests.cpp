/*
 * Follows taps through the course pages, the handicap history and the sending of a scorecard,
 * first for an unfinished round and then for a full one. It ends logged out of the handicap
 * service, where the settings lead to its information page instead.
 */
#include "Lark/Handicaps/HandicapRoundTest.h"
#include "Lark/Whole/Ways.h"

using namespace Lark;

TEST_CASE_FIXTURE(Handicaps::HandicapRoundTest, "Taps lead to the screens of courses and handicaps")
{
    Server.Disconnect("GET static/tiles/*/*/*/*");
    Follow(*this,
        {
            {"", {"icon:menu", "Courses"}, "/courses"},
            {"", {"#Countries"}, "/courselist/played/[0-9]+"},
            {"back", {"Map of courses"}, "/coursemap"},
            {"/bucketlist", {"Add courses"}, "/courselist/search"},
            {"/courses/show/1001", {"Hole by hole"}, "/courses/gpsview/1001"},
            {"/landingpage", {"#HandicapButton"}, "/whs/history"},
            {"", {"All rounds"}, "/whs/roundhistory"},
        });

    OpenNewGame(Now);
    REQUIRE_FALSE(Await(Toggle(true)));
    // After 12 holes the round is ended from its settings; after 18, further down, the card is
    // sent from the summary.
    PlayPars(12);
    auto const round = std::to_string(RoundId);
    Follow(*this, {{"/settings/" + round, {"#EndGame", "Continue"}, "/handicap/sendscorecard"}});

    Open("/settings/" + round); // The card leaves when another phone does this.
    REQUIRE_FALSE(Await(Toggle(false)));
    PlayPars(18);
    auto const summary = "/roundsummaryview/" + round + "/" + std::to_string(UserId);
    Follow(*this, {{summary, {"Send handicap round"}, "/handicap/sendscorecard/roundsummaryview"}});

    // Has to come last, since the ways above need the login.
    REQUIRE_FALSE(Await(Service.Manager.Logout()));
    Follow(*this,
        {
            {"/usersettings/personalinformation", {"#Action"}, "/whs/info/from/larksettings"},
            {"", {"icon:arrow_back"}, "/usersettings/personalinformation"},
        });
}
