#include "Lark/Handicaps/HandicapRoundTest.h"

using namespace Lark;

namespace {

struct WaysTest : Handicaps::HandicapRoundTest {
    using HandicapRoundTest::HandicapRoundTest;

    struct Way {
        std::string From; // Empty: where the former way has ended.
        std::vector<std::string> Taps; // Texts; "#" begins the name of a node.
        std::string To; // The beginning of the route.
    };

    void Walk(std::vector<Way> const& ways)
    {
        Server.Disconnect("GET static/tiles/*/*/*/*");
        for (auto const& way : ways) {
            CAPTURE(way.To);
            if (!way.From.empty())
                Open(way.From);
            for (auto const& tap : way.Taps)
                tap.starts_with('#') ? TapNode(tap.substr(1)) : Tap(tap);
            REQUIRE(WaitUntil([&] { return OpenRoute().starts_with(way.To); }));
        }
    }
};

}

TEST_CASE_FIXTURE(WaysTest, "Taps lead to the screens of courses and handicaps")
{
    Walk({
        {"", {"icon:menu", "Courses"}, "/courses"},
        {"", {"#Countries"}, "/courselist/played/"},
        {"/courses", {"Course map"}, "/coursemap"},
        {"/bucketlist", {"Add courses"}, "/courselist/search"},
        {"/courses/show/1001", {"Hole by hole"}, "/courses/gpsview/1001"},
        {"/landingpage", {"#HandicapButton"}, "/whs/history"},
        {"", {"All rounds"}, "/whs/roundhistory"},
    });

    OpenNewGame(Now);
    REQUIRE_FALSE(Await(Toggle(true)));
    PlayPars(12);
    auto const round = std::to_string(RoundId);
    Walk({{"/settings/" + round, {"#EndGame", "Continue"}, "/handicap/sendscorecard"}});

    REQUIRE_FALSE(Await(Toggle(false)));
    PlayPars(18);
    Walk({
        {"/roundsummaryview/" + round + "/" + std::to_string(UserId), {"Send handicap round"},
            "/handicap/sendscorecard/roundsummaryview"},
    });

    REQUIRE_FALSE(Await(Service.Manager.Logout()));
    Walk({
        {"/usersettings/personalinformation", {"#Action"}, "/whs/info/from/larksettings"},
        {"", {"icon:arrow_back"}, "/usersettings/personalinformation"},
    });
}
