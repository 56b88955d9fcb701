/*
 * Checks what happens when a golfer's part in a round ends: by leaving or ending it, by sending
 * its card, by being removed or blocked, or by deleting the account. LeavingTest stores a game on
 * the simulated server and loads it through GameManager; the other tests make a game of their own,
 * mostly with another organiser. What other golfers do goes to the server under their names, so
 * the phone learns of it only by a refresh or a refused request. The checks then look at the
 * route, the messages and the data that is left.
 */
#include <fmt/format.h>

#include "Backend/Games/GameMaker.h"
#include "Backend/Games/PlayedRounds.h"
#include "Backend/Time.h"
#include "Core/DateTime.h"
#include "Core/Json.h"
#include "Device/Location.h"
#include "Lark/AppTest.h"
#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/GameSession/Screens/PostRoundNotifications.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/GameSharingUtils.h"
#include "Lark/GameSession/Services/PostRoundUtils.h"
#include "Lark/GameSession/TestGame.h"
#include "Lark/Handicaps/LinkingTest.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Setup/Model/GroupLayout.h"
#include "Lark/Shell/Prompts/PopupManager.h"

namespace Lark::GameSession {

namespace {

constexpr char RatingQuestion[] = "Do you enjoy Lark?";

// Nora plays a rated course, with the real screens.
struct LeavingTest : Testing::AppTest {
    int64_t Me = 0;
    Handicaps::WHSService& Whs = Services::Need<Handicaps::WHSService>();
    Game::GameEventPtr Current;
    // Kept here because GameManager has no current round to ask once the round has been left.
    int64_t RoundId = 0;

    // Without a partner Nora plays alone; a named one is added after her. The game must be stored
    // before LoadById can find it, and RoundId can be read only after that, as loading sets the
    // current round.
    explicit LeavingTest(std::string_view partner = {})
    {
        Server.SetSetting("settings", "RateApp_RoundsBefore", "0"); // However few rounds the year has seen.
        Me = SignIn();
        auto& db = Server.Db();
        auto const now = Backend::UnixNow();
        // Borrows the course of a round that is already stored, so the database must hold one of
        // 18 holes with a slope above 113.
        auto const courseId =
            db.SelectInt("SELECT CourseId FROM PlayedRounds WHERE HoleCount = 18 AND Slope > 113 LIMIT 1");
        std::vector<int64_t> players{Me};
        if (!partner.empty())
            players.push_back(Server.UserId(partner));
        auto const game = Backend::MakeGame(
            db, players, courseId, now, Game::GameFormat::StrokePlayIndividual, Game::GameFormat::NoSide);
        Backend::AddGame(db, game);
        Backend::UpdatePlayedRounds(db, now);
        Current = Await(GameManager::LoadById(std::to_string(game.Id), GameIdType::Event)).Value();
        REQUIRE(Current);
        RoundId = GameManager::CurrentRoundId();
    }

    // Enters scores for Nora only; a partner's card stays empty unless the test fills it.
    void Play(int holes)
    {
        for (int hole = 1; hole <= holes; ++hole)
            Testing::EnterScore(*Current, Me, hole, 5);
        Settle();
    }

    // Turns the handicap on before the first score and ends with a refresh, so that the test goes
    // on with what the server has stored. An awaited call of this kind gives an error or nothing,
    // hence REQUIRE_FALSE for success.
    void PlayForHandicap(int holes)
    {
        REQUIRE_FALSE(Await(Whs.Rounds.ToggleHandicapRound(Current, /*enabled=*/true, RoundId)));
        Play(holes);
        REQUIRE_FALSE(Await(GameManager::ForceRefreshCurrentGame()));
    }

    void OpenScoreEntry()
    {
        Open(fmt::format("/enterscore/{}", RoundId));
        Settle();
    }

    bool ReachesFinalCards()
    {
        return WaitUntil([] { return OpenRoute().starts_with("/scorecard/"); });
    }
};

}

TEST_CASE_FIXTURE(LeavingTest, "Who goes elsewhere while a round is being left stays there")
{
    Open("/settings/" + std::to_string(RoundId));
    Settle();
    // Keeps the exit waiting for its answers. Without this it could be over before the other page
    // opens, and the test would prove nothing.
    Server.Hold();
    auto const leaving = GameManager::Exit({.RouteToLandingPage = true, .ForceRefreshTheGame = true});
    Step(2);
    REQUIRE(!leaving.IsCompleted());
    Open("/courses");
    Server.Release();
    Settle();
    // The exit was asked to route to the landing page, but must give that up once the golfer has
    // gone elsewhere. It still has to clear the game, as the next check shows.
    CHECK(OpenRoute() == "/courses");
    CHECK(GameManager::Current()->Id() == 0);
}

TEST_CASE_FIXTURE(LeavingTest, "Who begins the next round while the former one is being left stays there")
{
    Open("/settings/" + std::to_string(RoundId));
    Settle();
    Server.Hold();
    auto const leaving = GameManager::Exit({.RouteToLandingPage = true, .ForceRefreshTheGame = true});
    Step(2);
    Phone<Device::SimulatedLocation>().SetPosition({.Latitude = 59.3, .Longitude = 18.1, .HorizontalAccuracy = 5});
    GameManager::Clear(); // As "Play golf" does.
    Open("/coursesetup/wizard");
    Wait(1);
    REQUIRE(!leaving.IsCompleted());
    // Lets the exit finish while the wizard is still loading, which is when a late change of route
    // would do harm.
    Server.Release("GET game/*"); // The courses are still on their way.
    Settle();
    CHECK(leaving.IsCompleted());
    CHECK(OpenRoute() == "/coursesetup/wizard");
}

TEST_CASE_FIXTURE(LeavingTest, "The back key in score entry asks before it leaves the round")
{
    Play(3);
    OpenScoreEntry();
    PressBack();
    REQUIRE(Sees("Leave the round?"));
    Tap("Keep playing");
    Settle();
    // Compares pointers: the game was neither cleared nor loaded anew while the question was open.
    CHECK(GameManager::Current() == Current);
    CHECK(OpenRoute().starts_with("/enterscore/"));
}

TEST_CASE_FIXTURE(LeavingTest, "A handicap round of eight holes is played on, or ends as an ordinary round")
{
    // Eight holes are one short of the nine that a handicap card needs, so the golfer is given the
    // choice to play on or to end without one.
    PlayForHandicap(8);
    Open(fmt::format("/leaderboards/{}", RoundId));
    Settle();
    GamePopups::TryEndGame();
    Tap("Keep playing");
    CHECK(WaitUntil([] { return OpenRoute().starts_with("/enterscore/"); }));
    CHECK(Whs.GameUtils.IsOwnHCPRound(Current, RoundId));

    GamePopups::TryEndGame();
    Tap("End without handicap");
    Tap("Keep playing");
    Settle();
    // Choosing to end without handicap isn't final: who then keeps playing still has a handicap
    // round.
    CHECK(Whs.GameUtils.IsOwnHCPRound(Current, RoundId));

    GamePopups::TryEndGame();
    Tap("End without handicap");
    Tap("End round");
    CHECK(ReachesFinalCards());
    Settle();
    CHECK(Whs.GameUtils.IsOwnHCPRound(Current, RoundId)); // The golfer may still go back and play on.
    // Holds the answer, so that the back key below falls between the request and its result.
    Server.Hold("DELETE hcp/status");
    Tap("End round");
    // Waits until the request has reached the server; a key pressed earlier could still have
    // cancelled it.
    REQUIRE(WaitUntil([&] { return Server.Count("DELETE hcp/status") == 1; }));
    PressBack(); // Too late: the round has an end, and not only no handicap.
    Server.Release("DELETE hcp/status");
    Settle();
    CHECK_FALSE(Whs.GameUtils.IsOwnHCPRound(Current, RoundId));
    // The closed group shows that the round has really ended, in spite of the back key.
    CHECK(Current->Groups.front()->Status == Game::RoundGroupStatus::Closed);
}

TEST_CASE("A partner's scores don't make up the nine holes of a handicap round")
{
    // Made by hand and not as a fixture, because a fixture is built without arguments and would
    // have no partner.
    LeavingTest app("maja.forsell");
    app.PlayForHandicap(5);
    // Gives ten scores in all, five for each golfer. Counted together they would pass the limit of
    // nine; counted for Nora alone they don't.
    for (int hole = 1; hole <= 5; ++hole)
        Testing::EnterScore(*app.Current, app.Server.UserId("maja.forsell"), hole, 5);
    GamePopups::TryEndGame();
    app.Tap("End round"); // For the group.
    CHECK(app.Sees("at least 9 holes"));
}

TEST_CASE_FIXTURE(LeavingTest, "A handicap round of nine holes or more ends by sending its card in")
{
    // The body runs once for each subcase; the empty one keeps the nine holes set here.
    int holes = 9;
    SUBCASE("Nine holes") {}
    SUBCASE("Twelve holes") { holes = 12; }
    SUBCASE("All holes") { holes = 18; }
    PlayForHandicap(holes);
    GamePopups::TryEndGame();
    Tap(holes < 18 ? "Continue" : "End round");
    Handicaps::SendWithMarker(*this);
    REQUIRE(Sees("Scorecard sent"));
    // The history is fetched again before it is read, so that its first entry is the card just
    // sent.
    REQUIRE_FALSE(Await(Whs.Manager.UpdateHistory()));
    auto const sent = Whs.Manager.RoundHistory().front();
    CHECK(sent.HolesPlayed == holes);
    // Nine holes make a card of nine entries. Twelve make one of eighteen, so the length of the
    // list doesn't tell how many holes were played; HolesPlayed does.
    CHECK(sent.HoleScores.size() == (holes == 9 ? 9 : 18));
}

TEST_CASE_FIXTURE(LeavingTest, "A round whose handicap card has been sent ends without asking for it again")
{
    PlayForHandicap(18);
    // Sends the card through the service and past the screens; the refresh then brings the
    // server's view of the round into the game.
    REQUIRE_FALSE(Await(Whs.Rounds.SendRound("Owen Hartley", Me, RoundId, /*force=*/false)));
    REQUIRE_FALSE(Await(GameManager::ForceRefreshCurrentGame()));
    GamePopups::TryEndGame();
    Tap("End round");
    // Reaching the final cards straight from "End round" shows that no page for sending came in
    // between.
    CHECK(ReachesFinalCards());
}

TEST_CASE_FIXTURE(LeavingTest, "A handicap card isn't sent in before the server has its scores")
{
    PlayForHandicap(17);
    // Cuts off the scores alone. The card itself could get through, so a count of zero below means
    // that the app held it back, not that the network stopped it.
    Server.Disconnect("PATCH game/*/playedholes");
    Testing::EnterScore(*Current, Me, 18, 5);
    Open("/handicap/sendscorecard");
    Handicaps::SendWithMarker(*this);
    Tap("OK");
    CHECK(Server.Count("POST hcp/submit/*") == 0);
    Server.Restore();
    // The page is still open after the failure, and the same button now sends the missing score
    // and the card.
    Tap("Send scorecard");
    CHECK(Sees("Scorecard sent"));
}

TEST_CASE_FIXTURE(LeavingTest, "An ordinary round is sent in afterwards from its summary")
{
    Play(18);
    REQUIRE_FALSE(Await(GameManager::Exit({.EndGame = true, .RouteToLandingPage = true})));
    Settle();
    // The rating window comes up after an ended round, as the constructor asks for no earlier
    // rounds, and has to go before the summary is used.
    TapNode("RateAppNotification/Window/CloseButton");
    Open(fmt::format("/roundsummaryview/{}/{}/enablehandicap", RoundId, Me));
    Handicaps::SendWithMarker(*this);
    Tap("Done");
    // Done leads back to the same summary, without the part of the route that opened the sending.
    CHECK(WaitUntil([&] { return OpenRoute() == fmt::format("/roundsummaryview/{}/{}", RoundId, Me); }));
    Settle();
    // A second card can't be sent from here, since the round already has one.
    CHECK_FALSE(FindNode("SendHandicap"));
}

TEST_CASE_FIXTURE(LeavingTest, "The home page asks for a rating after an ended round, and not after one that was left")
{
    Play(18);
    AdvanceClock(TimeSpan::FromMinutes(20)); // The home page is due for a reload.
    bool endsRound = false;
    SUBCASE("Left") {}
    SUBCASE("Ended") { endsRound = true; }
    REQUIRE_FALSE(Await(GameManager::Exit({.EndGame = endsRound, .RouteToLandingPage = true})));
    Settle();
    // One check serves both subcases: the question must be there after ending and must be missing
    // after leaving.
    CHECK(Shows(RatingQuestion) == endsRound);
}

TEST_CASE_FIXTURE(LeavingTest, "The end of a competition's round is announced once, in place of the rating")
{
    // Gives the competition a name that can be looked for on the screen.
    Server.Replace("GET competition/*", R"({"Id": 7, "Name": "Autumn Medal"})");
    PostRoundUtils::SetEndRoundConditions(/*is18Holes=*/true, /*competitionId=*/7);
    PostRoundUtils::ShowNotifications();
    // Called twice on purpose. If the second call announced the round again, the name would still
    // be there after the one "Continue" below.
    PostRoundUtils::ShowNotifications();
    REQUIRE(Sees("Autumn Medal"));
    Tap("Continue");
    Settle();
    CHECK_FALSE(Shows("Autumn Medal"));
    CHECK_FALSE(Shows(RatingQuestion));
}

TEST_CASE_FIXTURE(LeavingTest, "A round that its organiser closes is covered, and can be left from there")
{
    OpenScoreEntry();
    // A copy by way of JSON, so that closing it doesn't touch the game on the phone; only the
    // refresh below brings the change there.
    auto const closed = Json::Read<Game::GameEventPtr>(Json::Write(Current)).Value();
    closed->IsReadOnly = true;
    closed->Rounds.front()->GenericConfig.IsScoringDisabled = true;
    Server.Replace("GET game/*", Json::Write(closed));
    REQUIRE_FALSE(Await(GameManager::ForceRefreshCurrentGame()));
    REQUIRE(Sees("The organiser has closed this round"));
    Tap("Leave the game");
    CHECK(WaitUntil([] { return GameManager::Current()->Id() == 0; }));
}

TEST_CASE_FIXTURE(Testing::AppTest, "Who leaves a tournament and comes back to keep scores isn't taken for removed")
{
    auto const me = SignIn();
    auto& db = Server.Db();
    auto game = Backend::MakeGame(db, {Server.UserId("henrik.sandell"), me}, /*courseId=*/1001, Backend::UnixNow(),
        Game::GameFormat::StrokePlayIndividual, Game::GameFormat::NoSide);
    // Has to be set before AddGame, which stores the record.
    game.Record["TournamentType"] = "user";
    Backend::AddGame(db, game);
    // The way back is by the join code, as for someone who only keeps scores, so it is noted while
    // the game is still loaded.
    auto const joinCode = Await(GameManager::LoadById(std::to_string(game.Id), GameIdType::Event)).Value()->GameCode;
    auto const roundId = GameManager::CurrentRoundId();
    // Round and group are noted too, since Clear drops them; they are set again below to return to
    // the very group that was left.
    auto const groupId = GameManager::CurrentGroupId();
    auto const path = fmt::format("/enterscore/{}", roundId);
    Open(path);
    REQUIRE(Sees("Henrik Sandell"));

    auto& rounds = Services::Need<Results::UserRoundsService>();
    // Takes out only the golfer: the game remains for the others and gets no new creator.
    REQUIRE(!Await(rounds.DeleteGame(game.Id, /*deleteForAll=*/false, /*newCreatorId=*/0)));
    Open("/landingpage");
    GameManager::Clear();
    REQUIRE(Await(GameManager::LoadById(joinCode, GameIdType::Code)).Value());
    GameManager::SetCurrentRoundId(roundId);
    GameManager::SetCurrentGroupId(groupId);
    Open(path);
    Settle();
    CHECK(OpenRoute() == path);
    // The golfer is missing from the players, just like someone who was removed, but left by
    // choice and came back to keep scores.
    CHECK(!Shows("You are no longer playing"));
}

TEST_CASE_FIXTURE(Testing::AppTest, "Who removes a round that a link has opened behind the question is led home")
{
    auto& db = Server.Db();
    auto const made = Backend::MakeGame(db, {Server.UserId("henrik.sandell"), Server.UserId("nora.lindqvist")},
        /*courseId=*/1001, Backend::UnixNow(), Game::GameFormat::StrokePlayIndividual, Game::GameFormat::NoSide);
    Backend::AddGame(db, made);
    SignIn();
    Open("/openrounds");
    TapNode("RoundMenu");
    Tap("Delete round");
    REQUIRE(Sees("Yes, remove this round"));
    // Opens the same game beneath the question, which stays on the screen. The answer then has to
    // deal with a round that is now the current one.
    REQUIRE(!Await(GameManager::OpenGame(std::to_string(made.Id), GameIdType::Event, {}, /*spectate=*/false)));
    Settle();
    REQUIRE(OpenRoute().starts_with("/enterscore/"));

    Tap("Yes, remove this round");
    Settle();
    CHECK(Server.Count("DELETE game/*") == 1);
    CHECK(OpenRoute() == "/landingpage");
    // Deleting must also clear the loaded game, or score entry would go on for a round that is
    // gone.
    CHECK(GameManager::Current()->Id() == 0);
}

TEST_CASE_FIXTURE(
    Testing::AppTest, "Who keeps the scores of a round and is given a place in it goes on with the own group")
{
    auto const me = SignIn();
    auto& db = Server.Db();
    // Henrik is the only player, so whoever signs in and loads the game by its code can only keep
    // his scores.
    auto const made = Backend::MakeGame(db, {Server.UserId("henrik.sandell")}, /*courseId=*/1001, Backend::UnixNow(),
        Game::GameFormat::StrokePlayIndividual, Game::GameFormat::NoSide);
    Backend::AddGame(db, made);
    auto const joinCode = db.SelectText("SELECT JoinCode FROM Games WHERE Id = ?", made.Id);
    REQUIRE(Await(GameManager::LoadById(joinCode, GameIdType::Code)).Value());
    auto const former = GameManager::Current()->Groups.front()->Id();
    // The group may be held in either of two ways. Both must survive a refresh as long as the
    // golfer has no place of their own.
    SUBCASE("kept before") { GameManager::SetCurrentGroupId(former); }
    SUBCASE("just chosen") { GameManager::SetSelectedGroup(former); }
    REQUIRE(!Await(GameManager::ForceRefreshCurrentGame()));
    Settle();
    CHECK(!Shows("You are no longer playing"));
    REQUIRE(GameManager::CurrentGroupId() == former);

    auto const seen = Json::Read<Game::GameEventPtr>(Json::Write(*GameManager::Current())).Value();
    // A new group instead of Henrik's, so that following one's own place means changing the group.
    auto const group = Game::GroupUtils::AddGroupToRound(*seen, seen->Rounds.front(), /*ignoreEvent=*/true);
    REQUIRE(Setup::GroupLayout::AddPlayer(*seen, seen->Rounds.front(), group, Game::GameFixture::MakePlayer(me)));
    Server.Send("henrik.sandell", "PATCH 3/game/" + std::to_string(made.Id), Json::Write(*seen, {.ForRequest = true}));
    REQUIRE(!Await(GameManager::ForceRefreshCurrentGame()));
    REQUIRE(GameManager::CurrentGroup());
    // The chosen group still exists, yet the golfer's own one now goes before it.
    CHECK(GameManager::CurrentGroup()->HasPlayer(me));
}

TEST_CASE_FIXTURE(Testing::AppTest, "Who is removed from a round is told so, and isn't led to another group")
{
    auto const me = SignIn();
    auto& db = Server.Db();
    auto const made = Backend::MakeGame(db, {Server.UserId("henrik.sandell"), me}, /*courseId=*/1001,
        Backend::UnixNow(), Game::GameFormat::StrokePlayIndividual, Game::GameFormat::NoSide);
    Backend::AddGame(db, made);
    REQUIRE(Await(GameManager::LoadById(std::to_string(made.Id), GameIdType::Event)).Value());
    auto const path = fmt::format("/enterscore/{}", GameManager::CurrentRoundId());
    Open(path);
    // Makes a change as the organiser: edits a copy of the phone's current game, sends it as
    // Henrik and refreshes. The copy is taken anew at each call, so that later changes build on
    // earlier ones.
    auto const organise = [&](auto const& edit) {
        auto const seen = Json::Read<Game::GameEventPtr>(Json::Write(*GameManager::Current())).Value();
        edit(*seen);
        Server.Send(
            "henrik.sandell", "PATCH 3/game/" + std::to_string(made.Id), Json::Write(*seen, {.ForRequest = true}));
        REQUIRE(!Await(GameManager::ForceRefreshCurrentGame()));
        Settle();
    };

    // Moves Henrik into a group of his own. After the golfer's removal his group is still there,
    // and the app must not lead to it.
    organise([&](Game::GameEvent& game) {
        auto const group = Game::GroupUtils::AddGroupToRound(game, game.Rounds.front(), /*ignoreEvent=*/true);
        REQUIRE(Setup::GroupLayout::MovePlayer(
            game, game.Rounds.front(), game.CreatorId, {.GroupId = group->Id(), .Order = 1}));
    });
    // A change of the group by itself isn't a removal.
    REQUIRE(!Shows("You are no longer playing"));
    SUBCASE("alone")
    {
        organise([&](Game::GameEvent& game) { game.DeletePlayer(me); });
        CHECK(OpenRoute() == "/landingpage"); // The server would refuse whatever is entered here.
    }
    SUBCASE("from a club's start list")
    {
        // Sent apart from the removal, so that the phone already knows the type when the golfer
        // disappears.
        organise([](Game::GameEvent& game) { game.TournamentType = "org"; });
        organise([&](Game::GameEvent& game) { game.DeletePlayer(me); });
        CHECK(OpenRoute() == "/landingpage");
    }
    SUBCASE("but not by oneself, on another device")
    {
        // Makes the golfer the creator, so that the removal counts as their own doing and no
        // message is due.
        db.Execute("UPDATE Games SET CreatorId = ? WHERE Id = ?", me, made.Id);
        organise([&](Game::GameEvent& game) { game.DeletePlayer(me); });
        CHECK(!GameManager::Current()->HasPlayer(me));
        CHECK(!Shows("You are no longer playing"));
        // Skips the check at the end, which expects the message in the other subcases.
        return;
    }
    SUBCASE("with the group")
    {
        // Here the group that the phone was showing disappears together with its player.
        organise([&](Game::GameEvent& game) {
            game.DeleteGroupAndPlayers(game.GetGroupByUserId(game.Rounds.front()->Id(), me), false);
        });
        CHECK(OpenRoute() == "/landingpage");
        CHECK(GameManager::Current()->Id() == 0);
    }
    CHECK(Shows("You are no longer playing"));
}

TEST_CASE_FIXTURE(
    Testing::AppTest, "Whoever keeps the scores of a group goes on with its golfers when it is formed anew")
{
    SignIn();
    auto& db = Server.Db();
    auto const jonas = Server.UserId("jonas.ekberg");
    auto const made = Backend::MakeGame(db, {Server.UserId("henrik.sandell"), jonas}, /*courseId=*/1001,
        Backend::UnixNow(), Game::GameFormat::StrokePlayIndividual, Game::GameFormat::NoSide);
    Backend::AddGame(db, made);
    auto const code = db.SelectText("SELECT JoinCode FROM Games WHERE Id = ?", made.Id);
    REQUIRE(Await(GameManager::LoadById(code, GameIdType::Code)).Value());
    // The first pass moves Jonas to a new group, and the phone takes that one as its own. The
    // second moves him again and deletes the group that the phone remembers, so that it can go on
    // only by following him.
    for (int time = 0; time < 2; ++time) {
        auto const seen = Json::Read<Game::GameEventPtr>(Json::Write(*GameManager::Current())).Value();
        auto const& round = seen->Rounds.front();
        // Looked up before the move; afterwards the same call would give the new group.
        auto const former = seen->GetGroupByUserId(round->Id(), jonas);
        auto const group = Game::GroupUtils::AddGroupToRound(*seen, round, /*ignoreEvent=*/true);
        REQUIRE(Setup::GroupLayout::MovePlayer(*seen, round, jonas, {.GroupId = group->Id(), .Order = 1}));
        if (time == 1)
            former->SetIsDeleted(true);
        Server.Send(
            "henrik.sandell", "PATCH 3/game/" + std::to_string(made.Id), Json::Write(*seen, {.ForRequest = true}));
        REQUIRE(!Await(GameManager::ForceRefreshCurrentGame()));
        // Must wait for the refresh, because the new group isn't in the phone's game before it.
        if (time == 0)
            GameManager::SetCurrentGroupId(
                GameManager::Current()->GetGroupByUserId(GameManager::CurrentRoundId(), jonas)->Id());
    }
    REQUIRE(GameManager::CurrentGroup());
    CHECK(GameManager::CurrentGroup()->HasPlayer(jonas));
}

TEST_CASE_FIXTURE(Testing::AppTest, "Who is removed from a private round, and can't see it any more, is told so")
{
    auto const me = SignIn();
    auto& db = Server.Db();
    auto made = Backend::MakeGame(db, {Server.UserId("henrik.sandell"), me}, /*courseId=*/1001, Backend::UnixNow(),
        Game::GameFormat::StrokePlayIndividual, Game::GameFormat::NoSide);
    // Who isn't a player of a private game can't load it, so the phone can't find the removal by
    // comparing the players of a newer game.
    made.Record["IsPrivate"] = true;
    Backend::AddGame(db, made);
    auto const game = Await(GameManager::LoadById(std::to_string(made.Id), GameIdType::Event)).Value();
    REQUIRE(game);
    Open(fmt::format("/enterscore/{}", GameManager::CurrentRoundId()));
    auto const seen = Json::Read<Game::GameEventPtr>(Json::Write(*game)).Value();
    seen->DeletePlayer(me);
    Server.Send("henrik.sandell", "PATCH 3/game/" + std::to_string(made.Id), Json::Write(*seen, {.ForRequest = true}));

    // No refresh is asked for: sending this score is what makes the phone find out.
    Testing::EnterScore(*game, me, /*hole=*/1, 5);
    Settle();
    CHECK(Shows("You are no longer playing"));
    CHECK(OpenRoute() == "/landingpage");
}

TEST_CASE_FIXTURE(Testing::AppTest, "Who keeps the scores of a private round, and can't see it any more, is led home")
{
    auto const me = SignIn();
    auto& db = Server.Db();
    auto const henrik = Server.UserId("henrik.sandell");
    auto made = Backend::MakeGame(db, {henrik, Server.UserId("jonas.ekberg")}, /*courseId=*/1001, Backend::UnixNow(),
        Game::GameFormat::StrokePlayIndividual, Game::GameFormat::NoSide);
    made.Record["IsPrivate"] = true;
    Backend::AddGame(db, made);
    auto const code = db.SelectText("SELECT JoinCode FROM Games WHERE Id = ?", made.Id);
    auto const game = Await(GameManager::LoadById(code, GameIdType::Code)).Value();
    REQUIRE(game);
    Open(fmt::format("/enterscore/{}", GameManager::CurrentRoundId()));
    // Henrik's block takes the game out of the golfer's sight without any change to the game
    // itself.
    Server.Send("henrik.sandell", fmt::format("POST 2/user/me/relationship/{}/block", me));

    // Either request may be the first to be refused; both must end with the same message on the
    // landing page.
    SUBCASE("when the next score is refused") { Testing::EnterScore(*game, henrik, /*hole=*/1, 5); }
    SUBCASE("when the leaderboard asks for results") { Open("/leaderboards/" + std::to_string(game->Rounds[0]->Id())); }
    CHECK(Sees("you may no longer see it"));
    CHECK(OpenRoute() == "/landingpage");
}

TEST_CASE_FIXTURE(Testing::AppTest, "Who looks on at an event of two sides is led home when it is closed to them")
{
    auto const me = SignIn("declan.mulhearn");
    auto const id = Server.Db().SelectInt("SELECT Id FROM Games WHERE Record ->> '$.TournamentType' = 'rvb'");
    SUBCASE("with nothing else to play") {}
    SUBCASE("also with a round of their own")
    {
        // A loaded round of one's own must not keep the closed event's page open.
        auto const own = Testing::MakeTestGame(me);
        GameManager::SetGame(own, own->Rounds.front(), own->Groups.front(), /*invokeEvents=*/true);
    }
    Open("/rvb/landingpage/" + std::to_string(id));
    REQUIRE(Sees("Friends' Cup"));
    Server.Send("nora.lindqvist", fmt::format("POST 2/user/me/relationship/{}/block", me));
    // Nothing is tapped or entered after the block, so the page has to notice it by itself within
    // this time.
    Wait(31);
    CHECK(Shows("you may no longer see it"));
    CHECK(OpenRoute() == "/landingpage");
}

TEST_CASE_FIXTURE(LeavingTest, "A score outlasts a server that doesn't find its game")
{
    // The answer says that the game doesn't exist, but the score must be kept and not thrown away
    // with it.
    Server.Fail("PATCH game/*/playedholes", {.Status = 404});
    Play(1);
    Await(GameManager::Exit({.RouteToLandingPage = true}));
    // Asks for the service at each call instead of keeping a reference, since the app is restarted
    // in between.
    auto const storedCount = [] { return Services::Need<GameService>().LocalEventStore.GetLocalGames().size(); };
    Restart();
    Settle();
    CHECK(storedCount() == 1);

    Server.Restore();
    Restart();
    // The local copy goes only when the server has taken the score; the game is then loaded to see
    // that its one played hole arrived.
    CHECK(WaitUntil([&] { return storedCount() == 0; }));
    auto const game = Await(GameManager::LoadById(std::to_string(RoundId), GameIdType::Round)).Value();
    CHECK(game->PlayedHoles.size() == 1);
}

TEST_CASE_FIXTURE(LeavingTest, "Only a round of the loaded Red-vs-Blue event shares the event's codes")
{
    auto& events = Services::Need<GameService>().RvBService;
    auto const event =
        std::make_shared<Game::SuperGameEvent>(Device::IdGenerator::Next(), "Cup", Me, DateTime(2999, 6, 1));
    event->TournamentType = "rvb";
    REQUIRE_FALSE(Await(events.SyncSuperGame(event)));
    auto const parent = events.CurrentSuperGameEvent();
    // With equal codes the checks below couldn't tell whose were shared.
    REQUIRE(parent->GameCode != Current->GameCode);

    Current->Parent.TournamentType = "rvb";
    Current->Parent.Id = parent->Id();
    CHECK(GameSharingUtils::GetGameCodes(Current).GameCode == parent->GameCode);
    CHECK(GameSharingUtils::GetGameCodes(Current).ViewCode == parent->ViewCode);
    // Still names a Red-vs-Blue event as its parent, but not the loaded one, so the round must
    // share its own code.
    Current->Parent.Id = parent->Id() + 1;
    CHECK(GameSharingUtils::GetGameCodes(Current).GameCode == Current->GameCode);
}

TEST_CASE("Whoever keeps the scores hands the round over and leaves, and friends get those that weren't sent yet")
{
    LeavingTest test("henrik.sandell");
    auto const partner = test.Server.UserId("henrik.sandell");
    // Gives true when leaving fails, because the awaited call returns an error or nothing.
    auto const leave = [&] {
        auto& history = Services::Need<Results::UserRoundsService>().GamesAPI;
        return test.Await(history.DeleteGame(test.Current->Id(), /*deleteForAll=*/false, partner));
    };
    // Only scores are cut off. The request to leave could get through, which would lose the
    // partner's score.
    test.Server.Disconnect("PATCH game/*/playedholes");
    Testing::EnterScore(*test.Current, partner, 1, 5);
    test.Settle();
    // Leaving is refused while a score is still waiting; with the network back, the same call
    // sends it first and succeeds.
    CHECK(leave());
    test.Server.Restore();
    CHECK(!leave());
    CHECK(test.Server.Db().Exists("SELECT 1 FROM GameResults WHERE RoundId = ? AND UserId = ?", test.RoundId, partner));
}

TEST_CASE("Whoever keeps the scores deletes the account, and friends get those that weren't sent yet")
{
    LeavingTest test("henrik.sandell");
    auto const partner = test.Server.UserId("henrik.sandell");
    // The whole network is away, so the partner's score exists only on this phone when the account
    // page opens.
    test.Server.Disconnect();
    Testing::EnterScore(*test.Current, partner, 1, 5);
    test.Open("/usersettings/account");
    test.Tap("Delete my account");
    // Back just before the deletion is confirmed: the score must go out while the account that
    // entered it still exists.
    test.Server.Restore();
    test.TapNode("DeleteButton");
    test.Tap("Confirm");
    CHECK(test.WaitUntil([] { return !LeavingTest::IsSignedIn(); }));
    CHECK(test.Server.Db().Exists("SELECT 1 FROM GameResults WHERE RoundId = ? AND UserId = ?", test.RoundId, partner));
}

}
