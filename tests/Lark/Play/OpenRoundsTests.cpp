/*
 * Follows rounds from outside their own screens: the lists of ongoing ones, the way back into a
 * minimised one, joining by code, and what is left once a round is removed or has ended elsewhere.
 * Some tests feed the lists with fixed answers, and swap the answer before the step that makes
 * Lark ask again. Others play a game through the fixture, and copy it through JSON to act as
 * another phone. Happenings::Report then tells Lark that rounds have changed.
 */
#include "Core/Json.h"
#include "Device/Clock.h"
#include "Lark/Base/Happenings.h"
#include "Lark/GameSession/RoundTest.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Play/Screens/Rounds/MinimizedGameWidget.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::GameSession;
using Testing::AppTest;

namespace {

// The list before anything is removed. LastRound is the same list without its first entry, so
// LastRound and an empty list are the answers after the first and the second removal.
constexpr char TwoRounds[] = R"([{"EventId":900001,"RoundId":1,"Name":"Early birds"},
    {"EventId":900002,"RoundId":2,"Name":"Twilight nine"}])";
constexpr char LastRound[] = R"([{"EventId":900002,"RoundId":2,"Name":"Twilight nine"}])";

struct MinimizedTest : RoundTest {
    int64_t RoundId = 0;

    MinimizedTest()
    {
        Start(Game::GameFormat::StrokePlayIndividual, 2);
        RoundId = Round()->Id();
        Enter(0, 1, 2, 4);
    }
    void Minimize()
    {
        // Called while the round is still the current one, since Exit leaves the game.
        Play::MinimizedGameWidget::RefreshSavedGame();
        Await(GameManager::Exit({.RouteToLandingPage = true}));
        REQUIRE(Sees("Back to your round"));
        Settle();
    }
};

}

TEST_CASE_FIXTURE(AppTest, "The play button leads to the ongoing rounds until the last one is removed")
{
    Server.Replace("GET ongoingrounds", TwoRounds);
    SignIn();
    CHECK(Sees("Early birds"));
    Tap("Play golf");
    CHECK(Sees("New round"));
    CHECK(Shell::Router::History().Count() == 1); // There is no way back into what was open.
    // std::pair takes these arguments by value, so texts of different lengths become plain
    // pointers and both pairs get the same type, as the braces require.
    for (auto const& [name, rest] : {std::pair("Early birds", LastRound), std::pair("Twilight nine", "[]")}) {
        CHECK(Sees(name));
        TapNode("RoundMenu");
        Tap("Delete round");
        // The shorter list has to be in place before the removal is confirmed, or a reload after
        // it would bring the round back.
        Server.Replace("GET ongoingrounds", rest);
        Tap("Yes, remove this round");
        CHECK(Gone(name));
        Settle();
    }
    CHECK(Sees("No ongoing rounds"));

    Tap("icon:close");
    Settle();
    CHECK(!Shows("Early birds"));
    Tap("Play golf");
    CHECK(WaitUntil([&] { return OpenRoute() == "/playgolfmenu"; }));
}

TEST_CASE_FIXTURE(AppTest, "The menu of a round that goes meanwhile doesn't remove the one that takes its place")
{
    Server.Replace("GET ongoingrounds", TwoRounds);
    SignIn();
    Open("/openrounds");
    TapNode("RoundMenu");
    // The menu was opened on Early birds, and the reload now puts Twilight nine in its place. The
    // question that follows has to name the round that the menu was opened for.
    Server.Replace("GET ongoingrounds", LastRound);
    Happenings::Report(Happening::Round);
    Settle();
    Tap("Delete round");
    Settle();
    CHECK(FindNode("ConfirmationPopup/Window/Title")->GetComponent<Stage::Label>()->Text() == "Early birds");
}

TEST_CASE_FIXTURE(AppTest, "A round that opens late doesn't take the golfer from where they have gone meanwhile")
{
    SignIn();
    CHECK(Sees("Henrik"));
    // Holding the answer keeps the round loading while the golfer moves on. The count of 1 below
    // shows that it was asked for, so there is a late answer to release.
    Server.Hold("GET game/*");
    Tap("Henrik");
    Tap("Play golf");
    CHECK(WaitUntil([&] { return OpenRoute() == "/playgolfmenu"; }));
    CHECK(Server.Count("GET game/*") == 1);
    Server.Release("GET game/*");
    Settle();
    CHECK(OpenRoute() == "/playgolfmenu");
    CHECK(GameManager::Current()->Id() == 0);
}

TEST_CASE_FIXTURE(AppTest, "Of two rounds that are tapped one after the other, the second opens")
{
    SignIn();
    CHECK(Sees("Henrik"));
    Settle();
    Server.Hold("GET game/*");
    Tap("Henrik");
    Tap("Aino");
    CHECK(Server.Count("GET game/*") == 2);
    Server.Release("GET game/*");
    REQUIRE(WaitUntil([] { return OpenRoute().starts_with("/leaderboards/"); }));
    // Gives the first round's answer time to arrive as well, since it could still take over the
    // page after the second has opened.
    Settle();
    CHECK(OpenRoute().ends_with("/" + std::to_string(Server.UserId("aino.korpela"))));
}

TEST_CASE_FIXTURE(
    AppTest, "On the home page a removed round makes way for the next, and the last takes its room with it")
{
    Server.Replace("GET ongoingrounds", TwoRounds);
    SignIn();
    auto const widget = FindNode("Ongoing");
    for (auto const& [name, rest] : {std::pair("Early birds", LastRound), std::pair("Twilight nine", "[]")}) {
        // Checked with two cards and again with one. The height stays the same, and the first card
        // lines up with the widget's left edge, so the next card has moved up into the gap.
        CHECK(widget->Height() == 184);
        CHECK(FindNode("OngoingCards")->Child(0)->WorldRect().Left() == doctest::Approx(widget->WorldRect().Left()));
        TapNode("RoundMenu");
        Tap("Delete round");
        Server.Replace("GET ongoingrounds", rest);
        Tap("Yes, remove this round");
        CHECK(Gone(name));
        // This holds for the last card too: the widget is still there when the card has gone, and
        // disappears during the Settle that follows.
        CHECK(widget->IsSelfActive());
        Settle();
    }
    CHECK(!widget->IsSelfActive());
}

TEST_CASE_FIXTURE(AppTest, "The top bar leads to and fro between the play menu and the code")
{
    SignIn();
    Open("/playgolfmenu");
    Settle();
    auto const entries = Shell::Router::History().Count();
    // The inner parentheses are needed, as doctest can't take apart an expression with && in it.
    CHECK((FindNode("PlayLine") && !FindNode("JoinLine")));
    TapNode("JoinTab");
    CHECK(Sees("Game code"));
    Settle();
    CHECK((FindNode("JoinLine") && !FindNode("PlayLine")));
    TapNode("PlayTab");
    CHECK(Sees("Set up a round"));
    // The tabs take each other's place in the history instead of adding to it.
    CHECK(Shell::Router::History().Count() == entries);
}

TEST_CASE_FIXTURE(AppTest, "Ongoing rounds that can't be loaded say so, and don't keep the golfer from a new one")
{
    // Cuts off this call alone, so signing in still works.
    Server.Disconnect("GET ongoingrounds");
    SignIn();
    Tap("Play golf");
    CHECK(WaitUntil([&] { return OpenRoute() == "/playgolfmenu"; }));
    Open("/openrounds");
    CHECK(Sees("No connection"));
}

TEST_CASE_FIXTURE(RoundTest, "A code leads into its game, and a wrong one is explained")
{
    Start(Game::GameFormat::StrokePlayIndividual, 1);
    auto const code = Current->GameCode;
    auto const gameId = Current->Id();
    Open("/playgolfmenu");
    Tap("Join with a code");
    Tap("Join game");
    CHECK(Sees("Invalid game code"));
    Type("Game code", "nonsense");
    PressReturn();
    CHECK(WaitUntil([&] { return FindNode("Failure") != nullptr; }));
    CHECK(Shows("nonsense"));

    Open("/playgolfmenu");
    Tap("Join with a code");
    Settle();
    CHECK(!FindNode("Failure"));
    // A whole invitation goes into the field, with text before the code and a space after it, and
    // Lark has to find the code in it.
    Type("Hi! Join to play some golf with me in Lark.\nJoin code: " + code + " "); // The field has the focus.
    Tap("Join game");
    CHECK(WaitUntil([&] { return OpenRoute() == "/groupselection/join"; }));
    CHECK(GameManager::Current()->Id() == gameId);
}

TEST_CASE_FIXTURE(RoundTest, "A round that has ended on another phone isn't ongoing again without a network")
{
    Make(Game::GameFormat::StrokePlayIndividual, 1);
    Round()->SetStartTime(Device::Clock::Get().UtcNow());
    REQUIRE(!Await(GameManager::ForceIndependentSync()));
    Enter(0, 1, 2, 4);
    bool hasEnded = false;
    SUBCASE("still played") {}
    SUBCASE("ended") { hasEnded = true; }
    // Writing and reading the game gives a separate copy, so closing a group in it doesn't touch
    // the game on this phone.
    auto const seenByOther = Json::Read<Game::GameEventPtr>(Json::Write(*Current)).Value();
    Await(GameManager::Exit({.RouteToLandingPage = true}));
    Settle();
    if (hasEnded) {
        seenByOther->Groups.front()->Status = Game::RoundGroupStatus::Closed;
        Server.Send("nora.lindqvist", "PATCH 3/game/" + std::to_string(seenByOther->Id()),
            Json::Write(*seenByOther, {.ForRequest = true}));
        Happenings::Report(Happening::Round);
    }
    // Opened once with a network, so that the phone can take in the present state. After the
    // restart that is all it has to go by.
    Open("/openrounds");
    Settle();
    Server.Disconnect();
    Restart();
    Open("/openrounds");
    Settle();
    // Covers both runs: a round still played has to be listed, and one that has ended must not be.
    CHECK(Shows("Saturday") != hasEnded);
}

TEST_CASE_FIXTURE(MinimizedTest, "A minimised game with unsent scores reopens without a network")
{
    Server.Disconnect();
    Enter(0, 3, 3, 5);
    Minimize();
    Tap("Back to your round");
    CHECK(WaitUntil([&] { return OpenRoute() == "/enterscore/" + std::to_string(RoundId); }));
    Open("/landingpage");
    Settle();
    // Once the round has been reopened it no longer counts as minimised, and going to the landing
    // page doesn't make it so again.
    CHECK(!Shows("Back to your round"));
}

TEST_CASE_FIXTURE(
    MinimizedTest, "The way back into a minimised round names its course, and goes once the round is over elsewhere")
{
    Minimize();
    CHECK(FindNode("MinimizedInfo")->GetComponent<Stage::Label>()->Text().find(" - with ") != std::string::npos);

    auto const seenByOther = Json::Read<Game::GameEventPtr>(Json::Write(*Current)).Value();
    // A round is over for the golfer if their group is closed or if they are no longer in it. Both
    // changes reach the server by the same PATCH.
    SUBCASE("ended") { seenByOther->Groups.front()->Status = Game::RoundGroupStatus::Closed; }
    SUBCASE("without the golfer") { seenByOther->DeletePlayer(Me); }
    Server.Send("nora.lindqvist", "PATCH 3/game/" + std::to_string(Current->Id()),
        Json::Write(*seenByOther, {.ForRequest = true}));
    Happenings::Report(Happening::Round);
    CHECK(Gone("Back to your round"));
}

TEST_CASE_FIXTURE(
    MinimizedTest, "There is a way back into a round that was made without a network, also when that is back")
{
    Server.Disconnect();
    // This second round takes the place of the constructor's. RoundId still belongs to the first,
    // so below just the beginning of the route is compared.
    Make(Game::GameFormat::StrokePlayIndividual, 1);
    Enter(0, 1, 1, 4);
    Minimize();
    SUBCASE("") {}
    SUBCASE("")
    {
        Server.Restore();
        // The round first has to reach the server. The report after it makes Lark look at its
        // rounds again, and the way back must outlast that.
        Await(Games.Sync.SendNewGames());
        Happenings::Report(Happening::Round);
        Settle();
    }
    Tap("Back to your round");
    REQUIRE(WaitUntil([&] { return OpenRoute().starts_with("/enterscore/"); }));
    // Hole 1 is the only one with a score, so play goes on at hole 2.
    CHECK(GameManager::CurrentHole() == 2);
}

TEST_CASE_FIXTURE(MinimizedTest, "A minimised game is forgotten")
{
    Minimize();
    SUBCASE("when it is swiped away")
    {
        Drag({800, 230}, {300, 230});
        Tap("Hide");
        CHECK(Sees("Your round is still on the home page"));
    }
    SUBCASE("when the golfer signs out")
    {
        SignOut();
        // The same golfer comes back, so a round that was merely hidden from others would show up
        // again.
        SignIn();
    }
    Open("/mainmenu");
    Settle();
    CHECK(!Shows("Back to your round"));
}
