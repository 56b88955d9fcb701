/*
 * Drives the statistics pages as a golfer would, by taps, drags and links, and reads the labels
 * that result. A test first prepares the answers of the simulated server, then opens a page, and
 * lets it settle before it looks. Because fetched statistics are kept for a while, the order of
 * replacing an answer, clearing what is kept and opening the page matters. The first test does
 * without prepared answers: it plays its rounds on the score keyboard and compares the pages with
 * sums done by hand.
 */
#include "Lark/Statistics/StatisticsTest.h"

#include "Lark/Base/Happenings.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Play/KeyboardTest.h"
#include "Lark/Statistics/Screens/Widgets/StatisticsWidget.h"
#include "Lark/Texts/Globalization.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using namespace Lark::Statistics;

namespace {

std::string ListRoute(int64_t userId) { return Format::Text("/statistics/{0}/profile/0/primary", userId); }

// Scores are given relative to par, so that the script doesn't depend on the pars of the course.
// CoursePar is counted anew in each round and afterwards holds the par of the last one; the checks
// count on all three rounds being played on the same course.
struct ThreeRoundsTest : Play::KeyboardTest {
    struct Hole {
        int ToPar;
        char const* Tee;
        int Putts;
    };

    int CoursePar = 0;

    // Plays and ends a whole round, so that the next call can start another. holeOf is asked once
    // for each hole from 1 to 18.
    void PlayRound(std::function<Hole(int number)> const& holeOf)
    {
        Start(Game::GameFormat::StrokePlayIndividual, 1);
        CoursePar = 0;
        for (int number = 1; number <= 18; ++number) {
            auto const hole = holeOf(number);
            int const par = Current->GetCourseByRoundId(Round()->Id())->GetHole(number).Par;
            CoursePar += par;
            OpenHole(number);
            Press(par + hole.ToPar);
            // On a par 3 there is no fairway to ask for, so the chosen tee button is ignored
            // there.
            if (par > 3)
                TapNode(hole.Tee);
            // The keyboard already suggests two putts for a par or a bogey. One tap changes that
            // by one, so holeOf can ask for one, two or three putts.
            if (hole.Putts != 2)
                TapNode(hole.Putts < 2 ? "Putts/Less" : "Putts/More");
            Tap("Done");
            Settle();
        }
        REQUIRE(!Await(GameSession::GameManager::Exit({.EndGame = true, .RouteToLandingPage = true})));
    }
};

}

TEST_CASE_FIXTURE(ThreeRoundsTest, "Three rounds that are tapped in give the figures that are worked out by hand")
{
    Collect(/*basic=*/true, /*advanced=*/false);
    // Each nine has seven fairways.           To par  Fairways hit    Greens  Putts
    // Pars.                                   0       14              18      36
    // Bogeys, six of them with three putts.   18      0, all left     6       42
    // Pars, nine of them with one putt.       0       7, and 7 right  9       27
    PlayRound([](int) { return Hole{0, "TeeCenter", 2}; });
    PlayRound([](int number) { return Hole{1, "TeeLeft", number <= 6 ? 3 : 2}; });
    PlayRound([](int number) { return number <= 9 ? Hole{0, "TeeRight", 1} : Hole{0, "TeeCenter", 2}; });

    Settle();
    // The request to rate the application may come up after a round and would lie over the menu.
    if (FindNode("RateAppNotification"))
        PressBack();
    Open("/mainmenu");
    Tap("Statistics");
    Tap("icon:tune");
    Tap("Round count");
    Tap("Last 3");
    Tap("Show statistics");
    // The rounds are 0, 18 and 0 over par, on average 6. Fairways are 14 + 0 + 7 = 21 of 42,
    // greens 18 + 6 + 9 = 33 of 54, and putts 36 + 42 + 27 = 105 in three rounds.
    CHECK(Read(*this, "Scoring/Value") == Format::Number(CoursePar + 6, "N1"));
    CHECK(Read(*this, "Fairways/Value") == "50%");
    CHECK(Read(*this, "Greens/Value") == "61%");
    CHECK(Read(*this, "Putting/Value") == "35.0");

    Tap("Scoring");
    CHECK(Read(*this, "ScoresCard/ToPar/Value") == "+6.00");
    CHECK(Read(*this, "ScoresCard/SeasonBest/Value") == std::to_string(CoursePar));
    CHECK(Read(*this, "ScoresCard/Bogey/Count") == "18");
    // A drag to the left turns to the next card.
    Drag({900, 300}, {200, 300});
    // Of the 42 fairways, 14 were missed on the left and 7 on the right. These 21 misses brought
    // 14 bogeys and 7 pars, so a miss costs 14 / 21 = 0.67 strokes.
    CHECK(Read(*this, "FairwaysCard/LeftShare") == "33%");
    CHECK(Read(*this, "FairwaysCard/RightShare") == "17%");
    CHECK(Read(*this, "FairwaysCard/WithMiss/Value") == "+0.67");
    PressBack();
    Tap("Putting");
    // Nine of the 54 holes took one putt and six took three.
    CHECK(Read(*this, "PuttsCard/One/Share") == "17%");
    CHECK(Read(*this, "PuttsCard/Three/Share") == "11%");
}

TEST_CASE_FIXTURE(StatisticsTest, "The home page leads to the three tabs, and going back returns to the last one")
{
    Settle();
    auto const tile = Canvas()->FindDeep("StatisticsTile");
    REQUIRE(tile);
    // Brings the middle of the tile to a height of 960, where the tap can reach it. The difference
    // is right because the page hasn't been scrolled before.
    tile->GetComponentInParent<Stage::ScrollView>()->Content->SetAnchoredY(960 - tile->WorldRect().Center().Y);
    Tap("Last 20 rounds");
    CHECK(Sees("Sand saves"));
    TapNode("GoalsButton");
    CHECK(Sees("My goal"));
    TapNode("CompareButton");
    // A page of another kind comes between, so that going back has to remember the tab and can't
    // just show the first.
    Open("/notifications");
    PressBack();
    CHECK(Sees("Choose a player"));
}

TEST_CASE_FIXTURE(
    StatisticsTest, "The categories tell a failure, a filter without rounds and a golfer without rounds apart")
{
    // The home page has already fetched statistics, and with those still kept the lost connection
    // wouldn't be noticed.
    StatsAPI::Clear();
    Server.Disconnect("GET stats");
    OpenTab("categories");
    CHECK(Shows("No connection"));

    // The server now answers, but with no round. As the golfer's total isn't zero yet, the filter
    // is to blame.
    SetOverall(Me, R"("RoundsPlayed":0)");
    Tap("Try again");
    CHECK(Sees("No finished round matches"));
    CHECK(Read("Penalties/Value") == "-"); // Nobody has counted them.

    // With a total of zero rounds the same empty answer means that there is nothing to filter. The
    // tap on another filter makes the page ask again.
    Server.Replace("GET gamestats", R"({"TotalRoundsPlayed":0})");
    Tap("Last 5");
    CHECK(Sees("No statistics yet"));
}

TEST_CASE_FIXTURE(StatisticsTest, "What lies over the statistics goes with them")
{
    // Checks first that the popup is there, as otherwise its absence after the change of page
    // would prove nothing.
    auto const leave = [&](std::string const& shown) {
        CAPTURE(shown);
        CHECK(Sees(shown));
        Open("/notifications");
        CHECK(Gone(shown));
    };
    OpenTab("categories");
    Tap("icon:tune");
    leave("Show statistics");

    OpenTab("goals");
    Tap("icon:settings");
    leave("Starting handicap");
    OpenTab("goals");
    Tap("icon:settings");
    // Opens a second popup over the settings, so that two layers have to go.
    TapNode("GoalField");
    leave("Not now");

    OpenTab("comparison");
    TapNode("RightPlayer");
    leave("Choose a player");
    OpenTab("comparison");
    TapNode("RightPlayer");
    // Goes through the choice of a player to the comparison itself, which is also laid over the
    // tab.
    Tap("Henrik Sandell");
    TapNode("StartCompare");
    leave("Overview");
}

TEST_CASE_FIXTURE(StatisticsTest, "A hint shows once")
{
    // The fixture has marked all hints as seen; this brings back one of them.
    Shell::TriggersAPI::SetDeveloperTrigger(Shell::TriggerKeys::StatsCategories);
    OpenTab("categories");
    Tap("Got it");
    CHECK(Gone("Got it"));
    OpenTab("categories");
    CHECK_FALSE(Shows("Got it"));
}

TEST_CASE_FIXTURE(
    StatisticsTest, "A date replaces the number of rounds and counts its last day, unless it is cancelled")
{
    OpenTab("categories");
    Tap("icon:tune");
    Tap("First day");
    Settle();
    // Turns the date before cancelling, so that there is a choice to throw away.
    Drag({540, 800}, {540, 1100});
    Tap("Cancel");
    CHECK(Read("RoundsField/Value") == "Last 20");
    CHECK(Read("StartField/Value") == "-");
    CHECK(Read("EndField/Value") == "-");

    Tap("First day");
    // Done without a turn takes the day that is offered, today, for the start and for the end.
    Tap("Done");
    CHECK(Read("RoundsField/Value") == "-");
    CHECK(Read("StartField/Value") == Read("EndField/Value"));
    Tap("9 holes");
    PressBack();
    CHECK(Sees("Custom:"));
    auto const query = Server.Last("GET stats").Query;
    CAPTURE(query);
    // The query names today and tomorrow: the range ends where the next day begins, or the rounds
    // of its last day would be missing.
    CHECK(query.find(Format::Date(ServerTime::Time(), "yyyy-MM-dd")) != std::string::npos);
    CHECK(query.find(Format::Date(ServerTime::Time().AddDays(1), "yyyy-MM-dd")) != std::string::npos);
    CHECK(query.find("hole_count") != std::string::npos);
    // A number of rounds sent along with the dates would cut the range short.
    CHECK(query.find("take") == std::string::npos);

    TapNode("ClearFilter");
    CHECK(Sees("Last 5"));
}

TEST_CASE_FIXTURE(StatisticsTest, "A filter by date reaches to today by the golfer's calendar")
{
    auto& clock = Phone<Device::SimulatedClock>();
    clock.Zone = "Pacific/Kiritimati"; // 14 hours ahead.
    // Moves the server's clock to the hour after 20:00. Fourteen hours on, it is past 10:00 of the
    // next day for the golfer, so the two calendars disagree about today.
    AdvanceClock(TimeSpan::FromHours(20 - ServerTime::Time().Hour()));
    auto const today = ServerTime::Time().AddDays(1);

    OpenTab("categories");
    Tap("icon:tune");
    Tap("First day");
    Tap("Done");
    CHECK(Read("EndField/Value") == Texts::Globalization::ToLocalizedDate(today, "d"));
}

TEST_CASE_FIXTURE(StatisticsTest, "The bar tells of dates that are still in force beside the last 20 rounds")
{
    OpenTab("categories");
    // The year sets dates. The way over the comparison tab then brings the 20 rounds back without
    // removing those dates, and the bar has to name both.
    Tap(std::to_string(ServerTime::ThisYear()));
    TapNode("CompareButton");
    TapNode("CategoriesButton");
    CHECK(Sees("Custom:"));
    CHECK(Shows("rounds: 20"));
}

TEST_CASE_FIXTURE(StatisticsTest, "The cards close when they are pulled far down and let go")
{
    OpenTab("categories");
    Tap("Scoring");
    // A pull of 250 must spring back and one of 400 must close the cards. The 300 in the check
    // merely tells the two cases apart.
    for (float const distance : {250.f, 400.f}) {
        Settle();
        auto& input = GetScene().GetInput();
        input.PointerDown(0, {540, 900});
        for (int step = 1; step <= 10; ++step) {
            // A frame passes between the moves, so that the cards follow the finger as in a real
            // pull.
            Step();
            input.PointerMove(0, {540, 900 - distance * float(step) / 10});
        }
        // The finger rests before it lets go, so that the distance decides and not the speed of
        // the pull.
        Wait(1);
        input.PointerUp(0, {540, 900 - distance});
        Wait(1);
        CHECK(Shows("Best ever") == (distance < 300));
    }
}

TEST_CASE_FIXTURE(StatisticsTest, "A course filters the statistics, and its best round opens from the card")
{
    OpenTab("categories");
    Tap("icon:tune");
    Tap("All courses");
    Settle();
    // The centre plus half the height is the upper edge of the rows; the tap goes 190 below it, to
    // whichever course stands there.
    Tap(FindNode("OptionRows")->WorldRect().Center() + Stage::Vec2{0, FindNode("OptionRows")->Height() / 2 - 190});
    Tap("Show statistics");
    CHECK(Sees("Custom:"));
    Settle();
    CHECK(Server.Last("GET stats").Query.find("course_id") != std::string::npos);

    Tap("Scoring");
    Tap("Best of these");
    CHECK(OpenRoute().starts_with("/roundsummaryview/"));
    CHECK(Gone("Best ever"));
}

TEST_CASE_FIXTURE(StatisticsTest, "Who plays nine holes keeps the best score ever beside a filter without any")
{
    SetOverall(Me, R"("RoundsPlayed":4,"StrokesPerRound":49.5,"StrokesPerHole":5.5,"StrokesLow":42)");
    // Fetches the record over all rounds while the server still gives it. The next answer is
    // replaced without clearing what is kept, so the page finds no round for its filter but still
    // knows the 42.
    REQUIRE(!Await(StatsAPI::FetchUserStatsById(Me)).HasError());
    Server.Replace(Format::Text("GET user/{0}/stats", Me), R"([{"Type":"all","RoundsPlayed":0}])");
    OpenTab("categories");
    Tap("Scoring");
    CHECK(Read("SeasonBest/Value").find("42") == std::string::npos);
    CHECK(Read("AllTimeBest/Value") == "42");
}

TEST_CASE_FIXTURE(StatisticsTest, "Beside the best score of a par-3 course stands no higher one as the best ever")
{
    // Both records are of 18 holes, 90 / 5 and 63 / 3.5, so their best scores can be compared. A
    // best ever of 83 can't stand beside a 63.
    SetOverall(Me, R"("RoundsPlayed":9,"StrokesPerRound":90,"StrokesPerHole":5,"StrokesLow":83)");
    REQUIRE(!Await(StatsAPI::FetchUserStatsById(Me)).HasError());
    Server.Replace(Format::Text("GET user/{0}/stats", Me),
        R"([{"Type":"all","RoundsPlayed":1,"StrokesPerRound":63,"StrokesPerHole":3.5,"StrokesLow":63}])");
    OpenTab("categories");
    Tap("Scoring");
    CHECK(Read("SeasonBest/Value") == "63");
    CHECK(Read("AllTimeBest/Value").find("83") == std::string::npos);
}

TEST_CASE_FIXTURE(StatisticsTest, "The filter stays when somebody corrects a round")
{
    OpenTab("categories");
    Tap("Last 5");
    // Waits until the request for the five rounds has been counted; otherwise it could be taken
    // for the one that the correction causes.
    Settle();
    auto const count = Server.Count("GET stats");
    Happenings::Report(Happening::Round);
    REQUIRE(WaitUntil([&] { return Server.Count("GET stats") > count; }));
    // The colon of "take:5" is escaped in the query.
    CHECK(Server.Last("GET stats").Query.find("take%3A5") != std::string::npos);
}

TEST_CASE_FIXTURE(StatisticsTest, "Neither a failure nor a late answer leaves another golfer's figures on the list")
{
    SetOverall(Me, R"("RoundsPlayed":7,"StrokesPerRound":81.5,"StrokesLow":70)");
    Open(ListRoute(Me));
    CHECK(Read("Strokes/Value") == "81.5");

    auto const call = Format::Text("GET user/{0}/stats", Henrik);
    Server.Disconnect(call);
    Open(ListRoute(Henrik));
    CHECK(Sees("No connection"));
    CHECK_FALSE(Shows("81.5"));

    // Holds back the answer for the second golfer while the list returns to the first. It is
    // released after the first golfer's figures have settled, and so arrives last.
    Server.Hold(call);
    Tap("Try again");
    Open(ListRoute(Me));
    Settle();
    Server.Release(call);
    CHECK(Read("Strokes/Value") == "81.5");
    CHECK(Read("AllTimeBest/Value") == "70");
}

TEST_CASE_FIXTURE(
    Play::KeyboardTest, "The list of a round under way has its scorecard and no filter, and follows its scores")
{
    Start(Game::GameFormat::StrokePlayIndividual, 1);
    auto const route = Format::Text("/statistics/{0}/round/{1}/primary", Me, Round()->Id());
    for (int const holes : {1, 3}) {
        // Nine strokes are at least four over par on holes of par 3 to 5, so each hole entered
        // adds one to the worst class. The second pass opens the same route again and must show
        // the new scores.
        Enter(0, 1, holes, 9);
        Open(route);
        Settle();
        CHECK(FindNode("StrokeCard"));
        CHECK_FALSE(FindNode("FilterBar"));
        // Scrolls down to the card with the counts, as a label is read only where it shows.
        FindNode("Scroll")->GetComponent<Stage::ScrollView>()->Content->SetAnchoredY(1000);
        CHECK(Read(*this, "Worse/Count") == std::to_string(holes));
    }
}

TEST_CASE_FIXTURE(StatisticsTest, "A link to the statistics of nobody is refused")
{
    // The word stands where the route needs the number of a golfer.
    Open("/statistics/nobody/profile/0/primary");
    Tap("OK");
    CHECK(OpenRoute() == "/landingpage");
}

TEST_CASE_FIXTURE(StatisticsTest,
    "The list is headed by the averages of the season and of the last ten rounds, and ends with the last months")
{
    // The old season with its 99 strokes is there to be passed over; the season average has to
    // come from the record of the current year.
    Server.Replace("GET stats",
        R"([{"Type":"all","RoundsPlayed":30,"StrokesPerRound":90,"Par3ToPar":0,"Par4ToPar":-0.25,"Par5ToPar":-0.5},
        {"Type":"last","Group":"10","StrokesPerRound":84.26},{"Type":"season","Group":"1999","StrokesPerRound":99},
        {"Type":"season","Group":")"
            + std::to_string(ServerTime::ThisYear()) + R"(","StrokesPerRound":87}])");
    Server.Replace("GET stats/monthly", R"([{"Group":"02","TimePlayed":7380},{"Group":"01","TimePlayed":3600}])");
    Open(ListRoute(Me));
    CHECK(Read("SeasonAverage/Value") == "87.0");
    CHECK(Read("LastTenAverage/Value") == "84.3");
    // The last ten rounds, at 84.26, lie below the season's 87 and the overall 90.
    CHECK(Shows("icon:arrow_downward"));

    // Level and under par are results too.
    CHECK(Read("ScoresCard/Par3/Value") == "±0.00");
    CHECK(Read("ScoresCard/Par4/Value") == "-0.25");

    FindNode("Scroll")->GetComponent<Stage::ScrollView>()->SetVerticalPosition(0);
    // 7380 seconds are two hours and three minutes.
    CHECK(Sees("2:03"));
    CHECK(Shows("January"));
}

TEST_CASE_FIXTURE(
    StatisticsTest, "A card without data says so, and first putts have a tab for each outcome that occurs")
{
    // The record has rates for one and two putts and none for more, so two tabs are expected. It
    // has no average of putts either, which leaves the first card empty.
    SetOverall(Me, R"("RoundsPlayed":1,"Range1OnePuttRate":0.9,"Range1TwoPuttRate":0.1,"HolesWithoutSandsToPar":-0.1)");
    OpenTab("categories");
    Tap("Putting");
    CHECK(Sees("No data"));
    Settle();
    Drag({900, 300}, {200, 300});
    CHECK(Read("Range1/Value") == "90%");
    CHECK_FALSE(FindNode("MorePutts"));
    TapNode("TwoPutts");
    CHECK(Read("Range1/Value") == "10%");
    Drag({900, 300}, {200, 300});
    CHECK(Read("WithoutSand/Value") == "-0.10");

    // A long pull down closes the cards from whichever one is open.
    Drag({540, 1500}, {540, 500});
    CHECK(Gone("No sand"));
}

TEST_CASE_FIXTURE(StatisticsTest, "The widget of a profile shows and links the golfer that it was last given")
{
    auto& widget = *Stage::Templates::Instantiate<StatisticsWidget>("UI/Statistics/Widgets/Statistics", Canvas());
    auto const show = [&](int64_t userId, bool isPublic) {
        auto const user = std::make_shared<Api::UserObject>();
        user->UserId = userId;
        widget.ShowProfile({.User = user, .IsPublic = isPublic});
    };
    // Larger than 32 bits can hold, so a number that is cut short on its way to the request or the
    // link would show.
    constexpr int64_t largeId = 5'000'000'007;
    SetOverall(largeId, R"("RoundsPlayed":4)");
    auto const late = Format::Text("GET user/{0}/stats", Henrik);
    Server.Hold(late);
    show(Henrik, /*isPublic=*/true);
    // A few frames let the first request set out before the widget is given another golfer.
    Step(3);
    show(largeId, /*isPublic=*/true);
    Settle();
    // The late answer belongs to a golfer who is no longer shown, and must not replace the 4
    // rounds.
    Server.Release(late);
    CHECK(Read("Played/Value") == "4");
    Tap("See all statistics");
    CHECK(OpenRoute() == ListRoute(largeId));

    show(Henrik, /*isPublic=*/false);
    CHECK_FALSE(widget.GetNode()->IsSelfActive());
}
