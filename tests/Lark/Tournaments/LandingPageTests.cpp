/*
 * Checks the landing pages of tournaments and Red-vs-Blue events: what an organiser, a player and
 * a stranger find and may do there, and what becomes of the page when answers are late, the
 * network fails or the event changes meanwhile. Cases that hold for both sorts of event loop over
 * Kinds, going through the same steps with each. They look at the screen and the route as well as
 * at the server's database, where IdOf gives 0 once an event is deleted.
 */
#include "Lark/Tournaments/EventTest.h"

#include "Backend/Database.h"
#include "Core/Format.h"
#include "Device/Links.h"
#include "Device/Location.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Game::GameFormat;
using Tournaments::EventTest;

namespace {

// Route ends in a slash because the tests append the event's id to it. RoundRoute is a prefix,
// compared with starts_with. Players is the text on the page, for instance "4/72" for a tournament
// with four players.
struct Kind {
    char const* Route;
    char const* Name;
    char const* Players;
    char const* RoundRoute;
};

constexpr Kind Kinds[] = {{"/multiround/landingpage/", "Order of Merit", "4/72", "/multiround/roundstatus/"},
    {"/rvb/landingpage/", "Friends' Cup", "8/72", "/rvb/round/"}};

// The same world seen by a golfer who plays in both events and organises neither.
struct PlayerTest : EventTest {
    PlayerTest() : EventTest("henrik.sandell") {}
};

}

TEST_CASE_FIXTURE(EventTest, "The organiser renames an event in place, whatever the server answers meanwhile")
{
    for (auto const& kind : Kinds) {
        INFO(std::string(kind.Name));
        auto const id = IdOf(kind.Name);
        Open(kind.Route + std::to_string(id));
        REQUIRE(Sees(kind.Players));
        CHECK(Shows("Finished"));
        CHECK(Shows("Tournament live")); // Also between its rounds.
        CHECK_FALSE(Shows("Add friend"));

        // Going back while the name is being edited drops what was typed. The return key further
        // down is what keeps it.
        Tap("icon:edit");
        Type(" gone");
        PressBack();
        CHECK(Gone(" gone"));

        Tap("icon:edit");
        Type(" <b>26");
        // Losing and regaining the focus makes the app reload the event. The half-typed name has
        // to outlast that, or the return key would send the old one.
        SetFocus(false);
        SetFocus(true);
        Settle();
        PressReturn();
        Settle();
        // Finding the same id under the full new name, such as "Order of Merit <b>26", proves that
        // the text was added to the old name and that the tag was stored as plain characters.
        CHECK(IdOf(kind.Name + std::string(" <b>26")) == id);

        Tap("Round 2");
        CHECK(OpenRoute().starts_with(kind.RoundRoute));
        Open("/landingpage");
    }
}

TEST_CASE_FIXTURE(EventTest, "The organiser makes an event private, and deletes it")
{
    for (auto const& kind : Kinds) {
        INFO(std::string(kind.Name));
        Open(kind.Route + std::to_string(IdOf(kind.Name)));
        Tap("icon:more_vert");
        Tap("Private tournament");
        Settle();
        CHECK(Server.Last("PATCH game/*").Body.find("\"IsPrivate\":true") != std::string::npos);
        // The menu is still open after the switch was tapped, so it isn't opened again.
        Tap("Delete tournament");
        REQUIRE(Sees("Delete the tournament?"));
        // The button that confirms has the same text as the menu item, hence the wait for the
        // question before this second tap.
        Tap("Delete tournament");
        Settle();
        CHECK(IdOf(kind.Name) == 0);
        CHECK(OpenRoute() == "/landingpage");
    }
}

TEST_CASE_FIXTURE(EventTest, "Who sets up a round before the event is deleted stays there")
{
    Phone<Device::SimulatedLocation>().SetPosition({.Latitude = 59.3, .Longitude = 18.1, .HorizontalAccuracy = 5});
    for (auto const& kind : Kinds) {
        INFO(std::string(kind.Name));
        Open(kind.Route + std::to_string(IdOf(kind.Name)));
        Tap("icon:more_vert");
        Tap("Delete tournament");
        REQUIRE(Sees("Delete the tournament?"));
        // Holding back the deletion gives the user time to leave the page and start a new round
        // before it is done.
        Server.Hold("DELETE game/*");
        Tap("Delete tournament");
        Settle();
        Open("/coursesetup/wizard");
        Settle();
        // The game of the new round. When the deletion comes through at last, it may neither
        // replace this game nor lead away from the wizard.
        auto const next = GameSession::GameManager::Current();
        Server.Release("DELETE game/*");
        Settle();
        CHECK(IdOf(kind.Name) == 0);
        CHECK(OpenRoute() == "/coursesetup/wizard");
        CHECK(GameSession::GameManager::Current() == next);
    }
}

TEST_CASE_FIXTURE(EventTest, "Who deletes a tournament while a link opens its round behind the question is led home")
{
    auto const id = std::to_string(IdOf(Kinds[0].Name));
    Open(Kinds[0].Route + id);
    Tap("icon:more_vert");
    Tap("Delete tournament");
    REQUIRE(Sees("Delete the tournament?"));
    // Opens the round from outside while the question is still up, so the page that asked is no
    // longer the one beneath it.
    REQUIRE(!Await(GameSession::GameManager::OpenGame(id, GameSession::GameIdType::Event, {}, /*spectate=*/false)));
    Settle();
    // Makes sure that the route has really changed. Otherwise the case would repeat the plain
    // deletion above.
    REQUIRE(OpenRoute() != Kinds[0].Route + id);
    Tap("Delete tournament");
    Settle();
    CHECK(IdOf(Kinds[0].Name) == 0);
    CHECK(OpenRoute() == "/landingpage");
}

TEST_CASE_FIXTURE(PlayerTest, "A player edits nothing, and can leave")
{
    for (auto const& kind : Kinds) {
        INFO(std::string(kind.Name));
        auto const route = kind.Route + std::to_string(IdOf(kind.Name));
        Open(route);
        REQUIRE(Sees(kind.Players));
        CHECK(Shows("Nora Lindqvist"));
        for (auto const* const text : {"Add round", "icon:edit", "No description yet"})
            CHECK_FALSE(Shows(text));

        Tap("icon:more_vert");
        CHECK_FALSE(Shows("Delete tournament"));
        Tap("Leave tournament");
        REQUIRE(Sees("Leave the tournament?"));
        Tap("Confirm");
        Settle();
        CHECK(OpenRoute() == "/landingpage");
    }
    // Looked up after the loop because Load and LoadEvent change what is current, which would
    // disturb the pages being tested.
    CHECK_FALSE(Load("Order of Merit")->HasPlayer(Me));
    CHECK_FALSE(LoadEvent("Friends' Cup")->HasPlayer(Me));
}

TEST_CASE_FIXTURE(PlayerTest, "Who leaves an event in mid-round can finish that round")
{
    // The first name is what the player leaves, the second the game whose scores are entered. A
    // tournament holds its rounds itself, while a round of a Red-vs-Blue event is a game of its
    // own.
    for (auto const& [event, game] :
        {std::pair("Order of Merit", "Order of Merit"), {"Friends' Cup", "Friends' Cup Round 2"}}) {
        INFO(std::string(event));
        auto const roundId = Load(game)->Rounds.back()->Id();
        // A score on hole 1 puts the round under way before the player leaves. The doubled braces
        // are the formatter's escape for single ones in the JSON.
        Server.Send("henrik.sandell", Format::Text("PATCH 3/game/{0}/playedholes", IdOf(game)),
            Format::Text(R"([{{"RoundId":{0},"UserId":{1},"HoleNumber":1,"Strokes":5}}])", roundId, Me));
        auto& rounds = Services::Need<Results::UserRoundsService>();
        // With deleteForAll false this takes the player out and leaves the event to the others.
        REQUIRE(!Await(rounds.DeleteGame(IdOf(event), /*deleteForAll=*/false, /*newCreatorId=*/0)));

        Open("/openrounds");
        Tap(event);
        REQUIRE(WaitUntil([&] { return OpenRoute() == Format::Text("/enterscore/{0}", roundId); }));
        TapNode("Rows/Row/Tile");
        TapNode("Key5");
        Settle();
        // Two results: the one sent for hole 1 at the start, and the one just keyed in. A count of
        // 1 would mean that the server no longer takes scores from somebody who has left.
        CHECK(Server.Db().SelectInt("SELECT count(*) FROM GameResults WHERE RoundId = ?", roundId) == 2);

        PressBack(); // From the keyboard.
        Settle();
        TapNode("MinimizeButton");
        Tap("Back to your round");
        Settle();
        CHECK(OpenRoute() == Format::Text("/enterscore/{0}", roundId));
    }
}

TEST_CASE_FIXTURE(PlayerTest, "A player who has the event open can edit it once it is theirs")
{
    for (auto const& kind : Kinds) {
        INFO(std::string(kind.Name));
        auto const id = IdOf(kind.Name);
        Open(kind.Route + std::to_string(id));
        REQUIRE(Sees(kind.Players));
        CHECK_FALSE(Shows("Add round"));
        // The organiser leaves from elsewhere and names this player as the new creator. The page
        // isn't opened again, so it has to notice the change by itself.
        Server.Send("nora.lindqvist", Format::Text("DELETE 3/user/me/game/{0}?newCreatorId={1}", id, Me));
        CHECK(Sees("Add round"));
    }
}

TEST_CASE_FIXTURE(EventTest, "A stranger asks the organiser to be friends, once")
{
    SignOut();
    SignIn("javier.olmedo");
    Open(Kinds[0].Route + std::to_string(IdOf(Kinds[0].Name)));
    Tap("Add friend");
    CHECK(Sees("Request sent"));

    // Both events have the same organiser, so a request made on the first page has to be
    // remembered on the second, even across a restart of the app.
    Restart();
    Open(Kinds[1].Route + std::to_string(IdOf(Kinds[1].Name)));
    CHECK(Sees("Request sent"));
    CHECK_FALSE(Shows("Add friend"));
}

TEST_CASE_FIXTURE(PlayerTest, "A round's buttons lead its players to the tournament, and anybody to its website")
{
    // Goes home first, so that the specimen page is built anew for the game just loaded. The site
    // is set on the loaded object alone and isn't sent to the server.
    auto const openWith = [&](char const* name, char const* site = "") {
        Open("/landingpage");
        Load(name)->Links.Site = site;
        Open("/template/UI/Developers/SpecimenTournaments");
        Settle();
    };
    openWith("Order of Merit");
    CHECK_FALSE(Shows("Website"));
    Tap("View tournament");
    CHECK(OpenRoute() == "/multiround/landingpage");

    openWith("Friends' Cup Round 1");
    Tap("View tournament");
    // The current game is the round, yet the button must lead to the event that the round belongs
    // to, hence the id of "Friends' Cup".
    CHECK(OpenRoute() == "/rvb/landingpage/" + std::to_string(IdOf("Friends' Cup")));

    // This golfer doesn't play in the tournament, so the website is the one way on that is
    // offered.
    SignOut();
    SignIn("callum.strachan");
    openWith("Order of Merit", "https://merit.example/");
    CHECK_FALSE(Shows("View tournament"));
    Tap("Website");
    CHECK(Phone<Device::SimulatedLinks>().Opened == std::vector<std::string>{"https://merit.example/"});
}

TEST_CASE_FIXTURE(EventTest, "An event that can't be loaded shows no other in its place")
{
    for (auto const& kind : Kinds) {
        INFO(std::string(kind.Name));
        Open(kind.Route + std::to_string(IdOf(kind.Name)));
        // The real event has to be loaded first: it is what a failed load might wrongly leave on
        // the page.
        REQUIRE(Sees(kind.Players));
        Open("/landingpage");
        Open(kind.Route + std::string("999999"));
        CHECK(Sees("It may have been deleted"));
        CHECK(FindNode("RetryButton"));
        CHECK_FALSE(Shows(kind.Players));

        // The failure mustn't stick either. The event that exists opens as before.
        Open(kind.Route + std::to_string(IdOf(kind.Name)));
        CHECK(Sees(kind.Players));
    }
}

TEST_CASE_FIXTURE(EventTest, "A tournament says what is to do, and takes no seventh round")
{
    auto const game = MakeTournament(StrokePlayIndividual, /*playerCount=*/1, /*roundCount=*/6);
    Open("/multiround/landingpage");
    CHECK(Sees("Create groups"));
    // CreateRoundFromTemplate answers with an error that counts as true, so this check passes when
    // the seventh round is refused.
    CHECK(Await(Tournaments::UserTournamentUtils::CreateRoundFromTemplate(game)));
    CHECK(game->Rounds.size() == 6);

    MakeTournament(StrokePlayIndividual, /*playerCount=*/1);
    Open("/multiround/landingpage");
    CHECK(Sees("Add players"));
    CHECK_FALSE(FindNode("Teams"));

    // Better ball is played in teams and neither player has one yet, so the page asks for teams
    // where the individual format had no such entry.
    MakeTournament(StrokePlayBetterBall, /*playerCount=*/2);
    Open("/multiround/landingpage");
    CHECK(Sees("2/72"));
    CHECK(FindNode("AddTeams"));
    CHECK_FALSE(Shows("Create groups")); // Teams come first.
    CHECK_FALSE(HasLogged("GameManager::InvokeEvents")); // That the engine can't score it yet is no error.
}

TEST_CASE_FIXTURE(EventTest, "An event is still there after a reload without a network")
{
    for (auto const& kind : Kinds) {
        INFO(std::string(kind.Name));
        Open(kind.Route + std::to_string(IdOf(kind.Name)));
        REQUIRE(Sees(kind.Players));
        // Only the loading of games fails. The change of focus then sets off a reload that can't
        // succeed, and the page has to keep what it had.
        Server.Disconnect("GET game/*");
        SetFocus(false);
        SetFocus(true);
        Settle();
        Server.Restore();
        TapNode("Players");
        REQUIRE(Sees("Player pool"));
        CHECK(Sees(kind.Players));
        Open("/landingpage");
    }
}

TEST_CASE_FIXTURE(EventTest, "A tournament that has begun without a score is open")
{
    auto const game = MakeTournament(StrokePlayIndividual, /*playerCount=*/2);
    // With the round dated today the status is "Starting today", and dated yesterday, still
    // without a score, it is "Open". Going home after each pass makes the page read the new date.
    for (auto const& [days, text] : {std::pair(0, "Starting today"), {-1, "Open"}}) {
        Game::GameTimeUtils::SetDateForRound(*game, game->Rounds.front(), ServerTime::Time().AddDays(days));
        Open("/multiround/landingpage");
        CHECK(FindNode("Status")->GetComponent<Stage::Label>()->Text() == text);
        Open("/landingpage");
    }
}

TEST_CASE_FIXTURE(EventTest, "A first round that can't be sent can be left, and goes out later")
{
    auto const game = MakeTournament(StrokePlayIndividual, /*playerCount=*/1, /*roundCount=*/0);
    Open("/multiround/landingpage");
    CHECK(Sees("Starting today"));
    Tap("Set up the first round");
    REQUIRE(Sees("When do you tee off?"));
    // Taps through the wizard however many pages it has. Settling before each look keeps the loop
    // from judging a page that is still changing.
    for (Settle(); !Shows("Done"); Settle())
        Tap("Next");
    // The way out is not offered beforehand. It appears once sending has failed, as the tap below
    // shows.
    CHECK_FALSE(FindNode("CancelRound"));
    Server.Disconnect("PATCH game/*");
    Tap("Done");
    Tap("OK");
    TapNode("CancelRound");
    CHECK(Gone("Summary"));

    Server.Restore();
    SetFocus(false);
    SetFocus(true);
    // A round gets an id above zero from the server, so this waits until the round has gone out
    // after the app regained its focus.
    CHECK(WaitUntil([&] { return game->Rounds.front()->Id() > 0; }));
    Tap("Round 1");
    TapNode("EditRound");
    CHECK(Sees("Full 18"));
}
