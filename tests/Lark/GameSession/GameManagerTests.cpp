/*
 * Runs the game manager within the app against a test server and checks how edits and scores
 * travel. A change is stored on the phone first, then sent, and leaves the store when the server
 * has taken it. The tests cut, hold or refuse requests in between, restart the app or change the
 * user, and then compare the open game, the unsent games and the server's version. Scores and
 * edits of the game go by separate requests, so one can be stopped without the other. Steps have
 * to run between a change and a check, since sending happens in later frames.
 */
#include "Lark/GameSession/Services/GameManager.h"

#include "Core/Json.h"
#include "Lark/AppTest.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/LiveResults.h"
#include "Lark/GameSession/TestGame.h"
#include "Lark/Shell/Navigation/Router.h"

using namespace Lark;
using namespace Lark::GameSession;
using namespace Lark::Testing;
using Lark::Game::GameEventPtr;
using Lark::Game::GameFixture;

namespace {

constexpr char const* Scores = "PATCH game/*/playedholes";
constexpr char const* WholeGame = "PATCH game/*";

// Nora is in a game of her own that the server has.
struct InGameTest : AppTest {
    int64_t Nora = SignIn();
    GameEventPtr Game = MakeTestGame(Nora);
    int Changes = 0;
    // Counts the announcements of a changed game, so that tests can check how often the screens
    // would be told.
    Subscription Listener = GameManager::OnGameChanged().Add([this](auto&&...) { ++Changes; });

    InGameTest()
    {
        // The game is set without events and configured only afterwards. That change is what gets
        // it sent, and the server's answer replaces the negative ids made on the phone.
        GameManager::SetGame(Game, Game->Rounds.front(), Game->Groups.front(), /*invokeEvents=*/false);
        Game->SetIsConfigured(true);
        Finish();
        REQUIRE(Game->Id() > 0);
        // Creating the game has been announced as well, so the count starts anew for the test
        // itself.
        Changes = 0;
    }

    void Finish() { Step(12); }
    template<typename T>
    T Await(Task<T> const& task)
    {
        // A task that doesn't finish ends the test here instead of being read too early.
        REQUIRE(WaitUntil([&] { return task.IsCompleted(); }));
        return task.Value();
    }

    std::string Path() const { return "3/game/" + std::to_string(Game->Id()); }
    // Asks the server directly, past the app, so the answer shows what was really received and not
    // what the phone believes.
    GameEventPtr OnServer()
    {
        return Json::Read<GameEventPtr>(Server.Send("nora.lindqvist", "GET " + Path() + "?playedHoles=True")).Value();
    }
    static GameService& Games() { return Services::Need<GameService>(); }
    // Counts the games with something unsent. Zero means that the server has taken everything.
    static size_t StoredCount() { return Games().LocalEventStore.GetLocalGames().size(); }
};

}

TEST_CASE_FIXTURE(InGameTest, "A game that was made here stays the same object, and its round and group stay current")
{
    CHECK(GameManager::Current() == Game);
    CHECK(GameManager::CurrentRoundId() == Game->Rounds.front()->Id());
    CHECK(GameManager::CurrentGroupId() == Game->Groups.front()->Id());
    // The answer's ids have to be written into the existing objects, since screens hold on to
    // them. The current round and group are then found under the new ids.
    CHECK_FALSE(Game->HasNegativeIds());
    CHECK_FALSE(GameManager::IsSpectating());
    CHECK(StoredCount() == 0);

    // The answer's rounds are watched like the former ones.
    Game->Rounds.front()->SetStartHole(4);
    Finish();
    CHECK(OnServer()->Rounds.front()->StartHole() == 4);
}

TEST_CASE_FIXTURE(InGameTest, "The scores of one frame are stored at once, announced once and sent together")
{
    // Holding the answer keeps the first request on its way, so the test can change a score in the
    // meantime.
    Server.Hold(Scores);
    for (int hole = 1; hole <= 3; ++hole)
        EnterScore(*Game, Nora, hole, 9);
    // No frame has run yet, so the scores are stored during the call and would survive a sudden
    // end of the app.
    CHECK(StoredCount() == 1);
    Finish();
    CHECK(Changes == 1);
    CHECK(Lark::Game::GameEngineBridge::GetToPar(Nora) > 0);
    // The mark for unsent scores is for the phone alone and must not be part of the request.
    CHECK(Server.Last(Scores).Body.find("IsDirty") == std::string::npos);

    // Hole 1 is corrected while its 9 is still on the way. No second request may start before the
    // first is answered. Then the 5 must follow, so the mark can't be cleared just because the
    // older value has arrived.
    EnterScore(*Game, Nora, 1, 5);
    Finish();
    CHECK(Server.Count(Scores) == 1);
    Server.Release(Scores);
    Finish();
    CHECK(Server.Count(Scores) == 2);
    CHECK(OnServer()->PlayedHoles.front()->Strokes == 5);
    CHECK(StoredCount() == 0);
}

TEST_CASE_FIXTURE(InGameTest, "A fetched copy of the game is loaded only if the device's own has nothing unsent")
{
    Server.Disconnect(Scores);
    auto const copy = OnServer();
    // Nothing is unsent yet, so the fetched object takes the place of the open one. After the next
    // score, which can't be sent, a newer fetch has to give way to this object.
    CHECK(GameManager::Load(copy) == copy);
    EnterScore(*copy, Nora, 1, 4);
    Finish();
    CHECK(GameManager::Load(OnServer()) == copy);
}

TEST_CASE_FIXTURE(InGameTest, "A limiter holds back edits, but neither scores nor saving")
{
    // While this object is active, edits of the game wait on the phone. The name is stored but not
    // sent, whereas the score goes out as usual.
    auto limiter = GameManager::RegisterAutoSyncLimiter();
    Game->SetName("Sunday");
    EnterScore(*Game, Nora, 1, 4);
    Finish();
    CHECK(OnServer()->Name() == "Saturday");
    CHECK(OnServer()->PlayedHoles.size() == 1);
    CHECK(StoredCount() == 1);

    SUBCASE("until it ends")
    {
        limiter.End();
        CHECK_FALSE(Await(GameManager::MarkCurrentAsDirty()));
    }
    SUBCASE("until a refresh") { CHECK_FALSE(Await(GameManager::ForceRefreshCurrentGame())); }
    SUBCASE("until it ends while another game is open")
    {
        // The held edit belongs to a game that is no longer open. It must still wait for the
        // limiter, and then be sent from the store.
        GameManager::Clear();
        Finish();
        CHECK(OnServer()->Name() == "Saturday");
        limiter.End();
    }
    Finish();
    CHECK(OnServer()->Name() == "Sunday");
}

TEST_CASE_FIXTURE(InGameTest, "Unsent scores outlive a restart and a sign-out, and belong to their user")
{
    Server.Disconnect("game/*/playedholes");
    Server.Disconnect("game/*");
    EnterScore(*Game, Nora, 1, 7);
    Restart();
    // The network is still cut, so the game can only come from the phone's store, found by the id
    // of its round.
    auto const opened = Await(GameManager::LoadById(std::to_string(Game->Rounds.front()->Id()), GameIdType::Round));
    REQUIRE(opened.Value());
    CHECK(opened.Value()->PlayedHoles.size() == 1);
    // Hole 1 has its score, so play goes on at hole 2.
    CHECK(GameManager::CurrentHole() == 2);

    SignOut();
    CHECK(GameManager::Current()->Id() == 0);
    Server.Restore();
    SignIn("henrik.sandell");
    // The network is back, but another user is signed in. The scores must neither be sent under
    // that account nor be lost, and they go out once their owner returns.
    CHECK(OnServer()->PlayedHoles.empty());
    SignOut();
    SignIn();
    Finish();
    CHECK(OnServer()->PlayedHoles.size() == 1);
}

TEST_CASE_FIXTURE(InGameTest, "A refusal is shown, and drops only what was refused")
{
    EnterScore(*Game, Nora, 1, 4);
    Finish();
    Server.Fail(Scores, {.Status = 403});
    // After the refusal the app fetches the game again. Holding that answer opens a gap in which
    // hole 3 can be changed before the server's version arrives.
    Server.Hold("GET game/*");
    EnterScore(*Game, Nora, 1, 5);
    EnterScore(*Game, Nora, 2, 5);
    EnterScore(*Game, Nora, 3, 5);
    Finish();
    CHECK(Sees("OK"));
    CHECK(Game->PlayedHoles.size() == 3);

    EnterScore(*Game, Nora, 3, 6);
    Server.Restore(Scores);
    Server.Release("GET game/*");
    Finish();
    for (auto const& game : {Game, OnServer()}) {
        auto const scores = game->GetHoleScoresByUserId(GameManager::CurrentRoundId(), Nora);
        REQUIRE(scores.size() == 3);
        // The server has 4 for this hole and refused the 5, so its own value returns.
        CHECK(scores[0]->Strokes == 4);
        CHECK(scores[1]->Strokes == 5); // Only refused along with the correction.
        // Entered after the refusal, so the fetched game must not overwrite it.
        CHECK(scores[2]->Strokes == 6);
    }
}

TEST_CASE_FIXTURE(InGameTest, "The score of a player who came and went before the server knew doesn't block the others")
{
    auto const henrik = Server.UserId("henrik.sandell");
    Game->AddPlayerToPool(GameFixture::MakePlayer(henrik), /*ignoreEvent=*/false);
    EnterScore(*Game, henrik, 1, 5);
    EnterScore(*Game, Nora, 1, 4);
    // The other player and the score for them are gone before anything is sent. Had that score
    // stayed in the request, the server could refuse it together with the valid one.
    Game->DeletePlayer(henrik);
    Finish();
    CHECK(OnServer()->PlayedHoles.size() == 1);
    CHECK(StoredCount() == 0);
}

TEST_CASE_FIXTURE(InGameTest, "An answer that isn't this game is an error, and isn't asked for again and again")
{
    // The answer is well formed but carries another id. It must not be merged into the open game,
    // and exactly one request may be made, as a retry would get the same answer.
    Server.Replace(WholeGame, R"({"Id":77,"Name":"Another"})");
    int const before = Server.Count(WholeGame);
    CHECK(Await(GameManager::ForceIndependentSync()) == Error::InvalidGame());
    Finish();
    CHECK(Server.Count(WholeGame) == before + 1);
    CHECK(Game->Name() == "Saturday");
}

TEST_CASE_FIXTURE(InGameTest, "Ending a round sends its scores and closes the group, now or later")
{
    bool isOffline = false;
    SUBCASE("online") {}
    SUBCASE("offline")
    {
        isOffline = true;
        Server.Disconnect(Scores);
    }
    SUBCASE("behind the login page of a hotel")
    {
        isOffline = true;
        // A login page answers in place of the server. Its 403 must count as a missing network and
        // not as a refusal, or the end of the round would be dropped.
        Server.Intercept("close", 403);
    }
    Game->TournamentType = "org";
    int exits = 0;
    auto const listener = GameManager::OnExitGame().Add([&] { ++exits; });
    EnterScore(*Game, Nora, 1, 4);

    auto const error = Await(GameManager::Exit({.EndGame = true, .RouteToLandingPage = true}));

    // Leaving the round offline reports an error, yet the game is closed on the phone and the
    // landing page opens all the same.
    CHECK(bool(error) == isOffline);
    CHECK(exits == 1);
    CHECK(GameManager::Current()->Id() == 0);
    CHECK(OpenRoute() == "/landingpage");
    Server.Restore();
    // The closing and the scores must have been stored, since after the restart nothing else can
    // bring them to the server.
    Restart();
    Finish();
    CHECK(OnServer()->Groups.front()->Status == "closed");
    CHECK(OnServer()->PlayedHoles.size() == 1);
    CHECK(StoredCount() == 0);
}

TEST_CASE_FIXTURE(InGameTest, "A round that ended offline with somebody who lets only friends add them isn't lost")
{
    auto const maja = Server.UserId("maja.forsell");
    Server.Disconnect();
    SUBCASE("the server knows the game") {}
    SUBCASE("the server has never seen the game")
    {
        // This game has only ids made on the phone, so the whole game has to be created on the
        // server later, not merely updated.
        Game = MakeTestGame(Nora);
        GameManager::SetGame(Game, Game->Rounds.front(), Game->Groups.front(), /*invokeEvents=*/false);
    }
    Game->AddPlayer(Game->Rounds.front(), GameFixture::MakePlayer(maja), Game->Groups.front(), -10.0, nullptr, 0,
        /*addToNewTeam=*/false, Handicaps::WHSRoundStatus::NONE, Game->Rounds.front()->DefaultTeeboxId().Men);
    EnterScore(*Game, Nora, 1, 4);
    EnterScore(*Game, maja, 1, 5);
    CHECK(Await(GameManager::Exit({.EndGame = true, .RouteToLandingPage = true})));
    // The other player stops being a friend and lets only friends add them, all while this phone
    // is offline. When the round is sent at last, the server refuses that player.
    Server.Send("maja.forsell", "POST 2/user/me/relationship/" + std::to_string(Nora) + "/remove");
    Server.ChangeUser("maja.forsell", R"({"AddToGameAudiencePolicy":"friends"})");
    Server.Restore();
    Restart();
    REQUIRE(Sees("This round hasn't been sent"));
    Tap("Keep it on this phone");
    // The question was answered with keeping the round, so a further start must not put it again,
    // though the round is still unsent.
    Restart();
    CHECK(Gone("This round hasn't been sent")); // It was told.
    CHECK(StoredCount() == 1);

    Tap("Saturday");
    REQUIRE(Sees("This round hasn't been sent"));
    // Until the golfer chooses "Remove", both scores are kept, including the one of the refused
    // player.
    CHECK(Games().LocalEventStore.GetLocalGames().front()->Game->PlayedHoles.size() == 2);
    Tap("Remove");
    REQUIRE(WaitUntil([&] { return StoredCount() == 0; }));
    CHECK(Gone("OK"));
    // The game may have got its id from the server only now, and OnServer builds its path from
    // this object.
    Game = GameManager::Current();
    auto const sent = OnServer();
    CHECK(sent->Groups.front()->Status == "closed");
    CHECK(sent->GetHoleScoresByUserId(sent->Rounds.front()->Id(), Nora).size() == 1);
    CHECK_FALSE(sent->HasPlayer(maja));
}

TEST_CASE_FIXTURE(
    InGameTest, "Who plays offline with somebody who lets only friends add them keeps the scores and is asked")
{
    auto const maja = Server.UserId("maja.forsell");
    Server.Send("maja.forsell", "POST 2/user/me/relationship/" + std::to_string(Nora) + "/remove");
    Server.ChangeUser("maja.forsell", R"({"AddToGameAudiencePolicy":"friends"})");
    Server.Disconnect();
    Game->AddPlayer(Game->Rounds.front(), GameFixture::MakePlayer(maja), Game->Groups.front(), -10.0, nullptr, 0,
        /*addToNewTeam=*/false, Handicaps::WHSRoundStatus::NONE, Game->Rounds.front()->DefaultTeeboxId().Men);
    EnterScore(*Game, Nora, 1, 4);
    EnterScore(*Game, maja, 1, 5);
    Finish();
    Server.Restore();
    // The refresh sends what has waited and meets the refusal, while the game stays open with both
    // scores.
    GameManager::ForceRefreshCurrentGame();
    REQUIRE(Sees("This round hasn't been sent"));
    CHECK(GameManager::Current()->PlayedHoles.size() == 2);

    Wait(40); // Lark notices that the network is back.
    auto const page = Services::Need<LiveResults>().Follow();
    // Counted before a long wait: the refused game must not be sent again on its own, while the
    // live results go on being fetched. One open question doesn't stop the other traffic.
    int const sent = Server.Count("PATCH game/*"), asked = Server.Count("GET game/*/results");
    Wait(100);
    CHECK(Server.Count("PATCH game/*") == sent); // The golfer decides.
    CHECK(Server.Count("GET game/*/results") > asked);
    Tap("Remove");
    REQUIRE(WaitUntil([&] { return StoredCount() == 0; }));
    CHECK(OnServer()->PlayedHoles.size() == 1);
}

TEST_CASE_FIXTURE(InGameTest, "A private game is watched by its view code and scored by its join code")
{
    Game->SetIsPrivate(true);
    Finish();
    SignOut();
    SignIn("henrik.sandell");
    CHECK(Await(GameManager::LoadById(std::to_string(Game->Id()), GameIdType::Event)).Error()->StatusCode == 403);
    CHECK(Await(GameManager::LoadById("0", GameIdType::Event)).Error() == Error::InvalidParameters());
    CHECK(Await(GameManager::LoadById("a/b?c", GameIdType::Code)).Error()->StatusCode == 404);
    // The slash and the question mark of a typed code have to be escaped, or they would change the
    // path and start a query.
    CHECK(Server.Last("GET game/code:*").Path == "3/game/code:a%2Fb%3Fc");

    // The watcher comes first because both passes count scores on the server: 0 after the view
    // code, 1 after the join code. In the other order, the scorer's entry would already be there.
    for (bool const mayScore : {false, true}) {
        GameManager::Clear();
        REQUIRE(Await(GameManager::LoadById(mayScore ? Game->GameCode : Game->ViewCode, GameIdType::Code)).Value());
        CHECK_FALSE(Await(GameManager::ForceRefreshCurrentGame()));
        CHECK(GameManager::IsSpectating() == !mayScore);
        EnterScore(*GameManager::Current(), Nora, 1, 4);
        Finish();
        CHECK(OnServer()->PlayedHoles.size() == size_t(mayScore));
    }
}

TEST_CASE_FIXTURE(InGameTest, "Opening a game leads to the screen for the user's role")
{
    auto const round = std::to_string(GameManager::CurrentRoundId());
    auto const opens = [&](std::string const& route, bool spectate = false) {
        // The route can only be opened if a view exists for its template, so one is defined before
        // the game is opened.
        DefineView(Shell::Router::GetRouteInfo(route).Template);
        CHECK_FALSE(Await(GameManager::OpenGame(round, GameIdType::Round, {}, spectate)));
        CHECK(OpenRoute() == route);
    };
    SUBCASE("a player") { opens("/enterscore/" + round); }
    SUBCASE("a spectator") { opens("/leaderboards/" + round, /*spectate=*/true); }
    SUBCASE("a creator without players")
    {
        Game->DeleteGroupAndPlayers(Game->Groups.front(), /*retainEmptyGroup=*/false);
        opens("/groupmanagement/wizard");
    }
    SUBCASE("the creator of a tournament")
    {
        Game->TournamentType = "user";
        // Opening reads the role from the game, so the changed type is sent first, before a
        // fetched version could bring back the old one.
        Await(GameManager::ForceIndependentSync());
        opens("/multiround/landingpage");
        CHECK(GameManager::IsEditing());
    }
}

TEST_CASE_FIXTURE(InGameTest, "The organiser's edits reach the server despite a limiter")
{
    auto const limiter = GameManager::RegisterAutoSyncLimiter();
    // The id 1 isn't a round of this game, which gives an error instead of closing the current
    // one.
    CHECK(Await(GameManager::ToggleCloseRound(1, /*close=*/true)) == Error::InvalidRound());
    CHECK_FALSE(Await(GameManager::RemoveAllTeamsAndGroups()));
    CHECK(OnServer()->GetGroups().empty());
    CHECK(OnServer()->GetTeams().empty());
    CHECK_FALSE(Await(GameManager::ToggleCloseRound(GameManager::CurrentRoundId(), /*close=*/true)));
    // The game has a single round, so closing it completes the game, and even its creator only
    // watches from then on.
    CHECK(Game->IsCompleted);
    CHECK(GameManager::IsSpectating());
}

TEST_CASE_FIXTURE(InGameTest, "A new handicap keeps the scores, and the group's scores can be verified")
{
    EnterScore(*Game, Nora, 1, 4);
    CHECK_FALSE(Await(GameManager::RefreshHandicap(Game, Nora, "-21.5")));
    // The handicap is passed as text and has to arrive as the number -21.5 in the group's player,
    // while the score from before is still there.
    CHECK(GameManager::CurrentGroup()->GetPlayer(Nora).Hcp == -21.5);
    CHECK(Game->PlayedHoles.size() == 1);

    CHECK(Await(Games().VerifyScores(GameManager::CurrentRound(), GameManager::CurrentGroup())));
    Server.Fail("verify-scores");
    // When the server fails, the call returns false and also shows a message, so the caller can
    // stop without a popup of its own.
    CHECK_FALSE(Await(Games().VerifyScores(GameManager::CurrentRound(), GameManager::CurrentGroup())));
    CHECK(Sees("OK"));
}
