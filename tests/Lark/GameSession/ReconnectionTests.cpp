/*
 * Plays rounds through the application while requests fail, rows vanish from the server's database
 * or a second phone edits the same game, then compares what phone and server hold. A case gets its
 * game from Start, or from Make when the server must not know it yet, and changes it through Enter
 * or directly in Current. The second phone is only a Copy of Current, edited and sent as a PATCH.
 * It has to be taken before either side edits, so that both start from the same state; the next
 * Settle then brings Current together with what the server has accepted.
 */
#include "Backend/Database.h"
#include "Core/Json.h"
#include "Core/TaskUtils.h"
#include "Lark/GameSession/RoundTest.h"
#include "Lark/GameSession/TestGame.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Storage/AppDB.h"

namespace Lark::GameSession {

using Game::GameFormat::StrokePlayIndividual;

TEST_CASE_FIXTURE(RoundTest, "Scores entered without a network are sent as soon as it is back")
{
    Start(StrokePlayIndividual, 2);
    Server.Disconnect();
    Enter(0, 1, 2, 4);
    Wait(10);
    // Two holes have been scored, yet the count is 1: the store lists games, not scores.
    REQUIRE(Games.LocalEventStore.GetLocalGames().size() == 1);
    SUBCASE("in the round") {}
    SUBCASE("on the home page")
    {
        // Without a current game and away from the round's pages, sending can't depend on the
        // round still being open.
        GameManager::Clear();
        Open("/landingpage");
    }
    Server.Restore();
    CHECK(WaitUntil([&] { return Games.LocalEventStore.GetLocalGames().empty(); }));
}

TEST_CASE_FIXTURE(
    RoundTest, "What was written about a round without a network stays there once the server has the round")
{
    // The network has to go before Make, so that the round keeps its local, negative id. Once the
    // server has the round its id is positive, and the text typed under the old id must be found
    // under the new one.
    Server.Disconnect();
    Make(StrokePlayIndividual, 1);
    Open("/writepost/RoundFeed");
    Settle();
    Type("Windy out here");
    SUBCASE("on that page") {}
    // This page is opened with the local id in its route, so the id changes while a page that was
    // opened with the old one is showing.
    SUBCASE("on another page") { Open("/feed/" + std::to_string(Round()->Id())); }
    CHECK(GameManager::CurrentRoundId() < 0);
    Server.Restore();
    REQUIRE(WaitUntil([] { return GameManager::CurrentRoundId() > 0; }));
    Open("/feed/" + std::to_string(GameManager::CurrentRoundId()));
    Settle();
    Open("/writepost/RoundFeed");
    CHECK(Sees("Windy out here"));
}

TEST_CASE_FIXTURE(RoundTest, "Scores that a server in trouble didn't take are sent again while the round is open")
{
    Start(StrokePlayIndividual, 2);
    Open("/leaderboards/" + std::to_string(Round()->Id()));
    // Only the request for scores fails. The game itself is known to the server since Start, so
    // the marks checked at the end can only go once the scores are taken.
    Server.Fail("PATCH game/*/playedholes");
    Enter(0, 1, 2, 4);
    Wait(10);
    Server.Restore();
    CHECK(WaitUntil([&] { return !Games.Sync.Hold(Current)->Local()->HasMarks(); }));
}

TEST_CASE_FIXTURE(RoundTest, "A server that goes on from a backup gets back what it had confirmed since")
{
    Start(StrokePlayIndividual, 2);
    Open("/leaderboards/" + std::to_string(Round()->Id()));
    Enter(0, 1, 3, 4);
    Wait(31);
    // The copy holds holes 1 to 3. A temporary table belongs to its database connection, so it has
    // to be made and read back through the same Db().
    Server.Db().ExecuteScript("CREATE TEMP TABLE Backup AS SELECT * FROM GameResults");
    Enter(0, 4, 5, 6);
    // One digit for each hole: 4 on holes 1 to 3, 6 on holes 4 and 5, and 7 on holes 6 and 7,
    // which are entered after the restoration. The correction turns hole 3 into a 5, hence
    // 4456677.
    std::string scores = "4446677";
    SUBCASE("with a correction") { Enter(0, 3, 3, 5), scores = "4456677"; }
    SUBCASE("although as much has been entered meanwhile") {}
    Wait(31);
    // The phone must have nothing left to send before the rows are taken away. Otherwise the lost
    // scores would arrive as ordinary unsent ones, and the case would prove nothing.
    REQUIRE(!Games.Sync.Hold(Current)->Local()->HasMarks());

    Server.Db().ExecuteScript("DELETE FROM GameResults; INSERT INTO GameResults SELECT * FROM Backup");
    // Without this pause the server goes from 5 results to 3 and, with holes 6 and 7, back to 5.
    // The number of results is then the same as before the loss and can't give it away. With the
    // correction, the phone has time to meet the older state first.
    if (scores == "4456677")
        Wait(31);
    Enter(0, 6, 7, 7);
    Wait(65);
    // Only the golfer has scores, all of one digit, so the position in the text is the hole. A
    // lost or doubled result would shift or lengthen it.
    CHECK(Server.Db().SelectText("SELECT group_concat(json_extract(Record, '$.Strokes'), '') AS Strokes FROM "
                                 "(SELECT Record FROM GameResults WHERE GameId = ? ORDER BY HoleNumber)",
              Current->Id())
        == scores);
}

TEST_CASE_FIXTURE(RoundTest, "Without a network the leaderboard says how old it is, whatever waits to be sent")
{
    Start(StrokePlayIndividual, 2);
    // A change of the name leaves something to send that isn't a score. The last subcase does
    // without it, so the notice must appear with and without waiting edits.
    auto const edit = [&] { Current->SetName("Sunday"); };
    auto const path = "/leaderboards/" + std::to_string(Round()->Id());
    SUBCASE("an edit before the leaderboard is opened")
    {
        Server.Disconnect();
        edit();
        Wait(1);
        Open(path);
    }
    SUBCASE("an edit afterwards")
    {
        Open(path);
        Server.Disconnect();
        Wait(31);
        edit();
    }
    SUBCASE("behind a login page")
    {
        Open(path);
        // A login page answers with status 200, so success can't be judged by the status alone.
        Server.Intercept({}, 200);
    }
    Wait(31);
    CHECK(Sees("No connection, as of"));
    Server.Restore();
    CHECK(WaitUntil([&] { return !Sees("No connection"); }));
    CHECK(Games.LocalEventStore.GetLocalGames().empty());
}

TEST_CASE_FIXTURE(RoundTest, "An edit of many steps is written when it begins and when it is complete")
{
    Start(StrokePlayIndividual, 1);
    Server.Disconnect();
    auto const isWritten = [](std::string_view name) {
        return std::ranges::any_of(Services::Need<Storage::AppDB>().GetAll(Storage::AppDB::AppData),
            [name](auto const& row) { return row.Data.find(name) != std::string::npos; });
    };
    // No frame runs between the three steps. The first must be written at once, and the check
    // after the loop also shows that the later two haven't replaced it yet.
    for (auto const name : {"First step", "Second step", "Last step"})
        Current->SetName(name);
    CHECK(isWritten("First step"));
    SUBCASE("in the next frame") { Settle(); }
    // No Settle has run since the last step, so ending the session has to write it.
    SUBCASE("when the session ends before") { SignOut(); }
    CHECK(isWritten("Last step"));
}

TEST_CASE_FIXTURE(RoundTest, "A session that ends during a round leads to the sign-in, and the scores wait for it")
{
    Start(StrokePlayIndividual, 2);
    // This 401 comes from the failing request alone, while the session is still in the server's
    // database. The phone must not sign the golfer out on that answer by itself.
    Server.Fail("PATCH game/*/playedholes", {.Status = 401});
    Enter(0, 1, 1, 4);
    CHECK(IsSignedIn()); // The server has been asked, and knows the session.
    Server.Restore();

    // Now the session is really gone, so the same question to the server gets the other answer.
    Server.Db().Execute("DELETE FROM Sessions");
    Enter(0, 2, 2, 4);
    CHECK(Sees("You are signed out"));
    CHECK(OpenRoute() == "/main");
    Tap("OK");
    SignIn();
    CHECK(WaitUntil([&] { return Games.LocalEventStore.GetLocalGames().empty(); }));
    CHECK(Server.Db().SelectInt("SELECT count(*) FROM Games WHERE Id = ?", Current->Id()) == 1);
}

TEST_CASE_FIXTURE(RoundTest, "A removed round is forgotten with its unsent scores, also if it was never sent")
{
    auto& history = Services::Need<Results::UserRoundsService>().GamesAPI;
    int removed = 0;
    auto const listening = history.OnEventRemoved.Add([&](int64_t) { ++removed; });
    // Shared by both subcases. The deletion must succeed even without a network, take the local
    // game and its copies with it, and be announced exactly once.
    auto const remove = [&] {
        REQUIRE(Games.LocalEventStore.GetLocalGames().size() == 1);
        CHECK(!Await(history.DeleteGame(Current->Id(), /*deleteForAll=*/false, /*newCreatorId=*/0)));
        CHECK(Games.LocalEventStore.GetLocalGames().empty());
        CHECK(Games.LocalEventStore.GetCopies().empty());
        CHECK(removed == 1);
    };
    // Counted before the game is made, so a game that was created and then deleted, or never
    // created, leaves the number unchanged.
    int64_t const before = Server.Db().SelectInt("SELECT count(*) FROM Games");
    SUBCASE("sent")
    {
        Start(StrokePlayIndividual, 1);
        Server.Fail("PATCH game/*/playedholes");
        Enter(0, 1, 2, 4);
        remove();
    }
    SUBCASE("never sent")
    {
        Server.Disconnect();
        Make(StrokePlayIndividual, 1);
        Enter(0, 1, 2, 4);
        remove();
        Server.Restore();
        // The deletion is still sent for a game made without a network, and the count below shows
        // that no game was created by the way.
        CHECK(WaitUntil([&] { return Server.Count("DELETE game/*") > 0; }));
    }
    CHECK(Server.Db().SelectInt("SELECT count(*) FROM Games") == before);
}

TEST_CASE_FIXTURE(RoundTest, "Who plays on in a deleted round is told so once, and can keep the own scores")
{
    bool isKept = true, isOver = false;
    int64_t format = StrokePlayIndividual;
    SUBCASE("not now") { isKept = false; }
    SUBCASE("kept") {}
    SUBCASE("kept of a match, which nobody plays alone") { format = Game::GameFormat::MatchPlayIndividual; }
    SUBCASE("kept of a round that had ended") { isOver = true; }
    Start(format, 2);
    auto const gone = Current->Id();
    // A guest's score on hole 1, which must not be taken along: of three scores, the golfer's two
    // on holes 1 and 2 are expected in the kept game.
    Enter(1, 1, 1, 6);
    if (isOver)
        Group()->Status = Game::RoundGroupStatus::Closed;
    // The row is removed behind the phone's back, so it learns of the deletion only from the
    // answer to a later request, here the one for the golfer's scores.
    Server.Db().Execute("DELETE FROM Games WHERE Id = ?", gone);
    Enter(0, 1, 2, 4);
    REQUIRE(Sees("This round has been deleted"));
    Tap(isKept ? "Keep my scores" : "Not now");
    Settle();
    Current = GameManager::Current();
    if (isKept) {
        // The kept game is a new one with the golfer alone, so Ids has to be read again before
        // Enter and Strokes use it.
        ReadIds();
        CHECK(Current->Id() > 0);
        CHECK(Current->Id() != gone);
        CHECK(Current->Players.size() == 1);
        CHECK(Current->PlayedHoles.size() == 2);
        // This holds for the match too: it is turned into stroke play when kept.
        CHECK(Round()->PrimaryGame() == StrokePlayIndividual);
        CHECK(Games.LocalEventStore.GetLocalGames().empty());
        CHECK((Group()->Status == Game::RoundGroupStatus::Closed) == isOver);
        CHECK(OpenRoute().starts_with(isOver ? "/roundsummaryview/" : "/enterscore/"));
    }
    // A round that had ended takes no more scores. Going back must lead home and not to the
    // deleted round.
    if (isOver) {
        PressBack();
        Settle();
        CHECK(OpenRoute() == "/landingpage");
        return;
    }
    Enter(0, 3, 3, 5);
    // Hole 3 is a new score, entered either in the kept game or in the deleted one that is still
    // current. Neither may bring the notice back, and the earlier score on hole 2 has to survive.
    CHECK(Gone("This round has been deleted"));
    CHECK(Strokes(0, 2) == 4);
    CHECK(Strokes(0, 3) == 5);
}

TEST_CASE_FIXTURE(RoundTest, "Who has put off keeping the scores of a deleted round can do so later")
{
    Start(StrokePlayIndividual, 2);
    auto const gone = Current->Id();
    Server.Db().Execute("DELETE FROM Games WHERE Id = ?", gone);
    Enter(0, 1, 2, 4);
    REQUIRE(Sees("This round has been deleted"));
    PressBack();
    SUBCASE("when the round ends, which leads home")
    {
        // Forget lets the test go on to the notice and answer it, without waiting for the exit to
        // complete.
        TaskUtils::Forget(GameManager::Exit({.EndGame = true, .RouteToLandingPage = true}));
    }
    SUBCASE("when it is opened again")
    {
        (void)Await(GameManager::Exit({.RouteToLandingPage = true}));
        TaskUtils::Forget(GameManager::OpenGame(std::to_string(gone), GameIdType::Event, {}, /*spectate=*/false));
    }
    REQUIRE(Sees("This round has been deleted"));
    Settle();
    Tap("Keep my scores");
    Settle();
    CHECK(Games.LocalEventStore.GetLocalGames().empty());
    // The new game has a higher id than the deleted one. One such game means that asking twice
    // hasn't kept the scores twice.
    CHECK(Server.Db().SelectInt("SELECT count(*) FROM Games WHERE Id > ?", gone) == 1);
}

// As another phone has it.
static Game::GameEventPtr Copy(Game::GameEvent const& game)
{
    // Writing and reading JSON gives a deep copy, so edits to it leave Current alone. The game
    // code is set by hand, so that the copy has it whatever the JSON carries.
    auto const copy = Lark::Json::Read<Game::GameEventPtr>(Lark::Json::Write(game)).Value();
    copy->GameCode = game.GameCode;
    return copy;
}

// With a part of "/playedholes", game 17 gives "PATCH 3/game/17/playedholes?joinCode=" and its
// code. An empty part addresses the game as a whole.
static std::string PathOf(Game::GameEvent const& game, std::string const& part = {})
{
    return "PATCH 3/game/" + std::to_string(game.Id()) + part + "?joinCode=" + game.GameCode;
}

TEST_CASE_FIXTURE(RoundTest, "A phone that changes a round while another makes its groups smaller moves nobody")
{
    Start(StrokePlayIndividual, 4);
    auto const seenByOther = Copy(*Current);
    // The copy still has all four in one group, which is now larger than its size allows. Current
    // then sends its description without knowing of the new size, and the result must take over
    // the 2 but split nobody off.
    seenByOther->Rounds.front()->SetGroupSize(2);
    Server.Send("henrik.sandell", PathOf(*Current), Lark::Json::Write(*seenByOther, {.ForRequest = true}));
    Current->SetDescription("Loser pays");
    Settle();
    CHECK(Round()->GroupSize() == 2);
    CHECK(Group()->GetPlayers().size() == 4);
    CHECK(Current->Groups.size() == 1);
}

TEST_CASE_FIXTURE(RoundTest, "When two phones find a pair's opponents at once, both play on with their scores")
{
    bool hasOneBall = false;
    SUBCASE("each with a ball") {}
    SUBCASE("with one ball") { hasOneBall = true; }
    Start(hasOneBall ? Game::GameFormat::MatchPlayFoursome : Game::GameFormat::MatchPlayBetterBall, 2);
    auto const enter = [&](Game::GameEvent& game, int64_t userId) {
        // With one ball a score belongs to the team, otherwise to the player. Both partners
        // entering hole 1 thus write the same team's score, which is why one result is expected
        // below.
        Testing::EnterScore(game, hasOneBall ? game.GetTeamByUserId(userId)->Id : userId, 1, 4);
    };
    for (int64_t const id : Ids)
        enter(*Current, id);
    Settle();
    // The first golfer opens a new team and the second joins without opening another, which makes
    // them a pair. Scores come after both are in.
    auto const addPair = [&](Game::GameEvent& game, std::string_view first, std::string_view second) {
        auto const round = game.Rounds.front();
        for (auto const golfer : {first, second}) {
            auto const player = Game::GameFixture::MakePlayer(Server.UserId(golfer));
            REQUIRE(game.AddPlayer(round, player, game.Groups.front(), player->Hcp, nullptr, /*order=*/0,
                /*addToNewTeam=*/golfer == first, Handicaps::WHSRoundStatus::NONE, round->DefaultTeeboxId().Men));
        }
        for (auto const golfer : {first, second})
            enter(game, Server.UserId(golfer));
    };
    auto const seenByOther = Copy(*Current);
    addPair(*seenByOther, "henrik.sandell", "elsa.norrman");
    Server.Send("henrik.sandell", PathOf(*Current), Lark::Json::Write(*seenByOther, {.ForRequest = true}));
    addPair(*Current, "maja.forsell", "jonas.ekberg");
    Settle();
    // Two golfers and two pairs make six, but a group holds four. The pair that reached the server
    // first stays, and the later one moves to a second group together.
    REQUIRE(Current->Groups.size() == 2);
    CHECK(Group()->GetPlayers().size() == 4);
    CHECK(Current->Groups.back()->GetPlayers().size() == 2);
    for (auto const golfer : {"henrik.sandell", "maja.forsell"}) {
        auto const player = Current->GetPlayer(Server.UserId(golfer));
        CHECK(Current->GetPlayersByTeamId(player->Team.Id).size() == 2);
        // Read from the merged game, as the score has to be found under whatever team the pair
        // belongs to now.
        auto const scoring = hasOneBall ? player->Team.Id : player->UserId;
        CHECK(Current->GetHoleScoresByUserId(Round()->Id(), scoring).size() == 1);
    }
}

TEST_CASE_FIXTURE(RoundTest, "Whom two phones add to a group at once play together, also if one has removed all others")
{
    bool isRemoved = false;
    SUBCASE("each as the first of a new team") {}
    SUBCASE("after the removal") { isRemoved = true; }
    Start(Game::GameFormat::MatchPlayBetterBall, 2);
    auto const add = [&](Game::GameEvent& game, std::string_view golfer, int order) {
        auto const player = Game::GameFixture::MakePlayer(Server.UserId(golfer));
        auto const round = game.Rounds.front();
        REQUIRE(game.AddPlayer(round, player, game.Groups.front(), player->Hcp, nullptr, order, /*addToNewTeam=*/true,
            Handicaps::WHSRoundStatus::NONE, round->DefaultTeeboxId().Men));
    };
    auto const seenByOther = Copy(*Current);
    if (isRemoved)
        seenByOther->DeleteGroupAndPlayers(seenByOther->Groups.front(), /*retainEmptyGroup=*/false);
    else
        add(*seenByOther, "henrik.sandell", 3);
    Server.Send("henrik.sandell", PathOf(*Current), Lark::Json::Write(*seenByOther, {.ForRequest = true}));
    add(*Current, "maja.forsell", 4);
    Settle();
    REQUIRE(Current->Groups.size() == 1);
    // Two present and one from each phone make 4, the two newcomers sharing a team although each
    // was added as the first of one. After the removal only the golfer added here is left, alone
    // in group and team.
    CHECK(Current->Groups.front()->GetPlayers().size() == (isRemoved ? 1 : 4));
    CHECK(Current->GetPlayersByTeamId(Current->GetPlayer(Server.UserId("maja.forsell"))->Team.Id).size()
        == (isRemoved ? 1 : 2));
}

TEST_CASE_FIXTURE(
    RoundTest, "Of two whom phones add to a group's last place one moves on, also if its team once had scores")
{
    Start(Game::GameFormat::StrokePlayScramble2Man, 3);
    // Three golfers in teams of two leave one place beside the third, which both phones will fill.
    // Every team has a score by then.
    for (auto const& team : Current->GetTeams())
        Testing::EnterScore(*Current, team->Id, 1, 4);
    Settle();
    auto const add = [&](Game::GameEvent& game, std::string_view golfer) {
        auto const player = Game::GameFixture::MakePlayer(Server.UserId(golfer));
        auto const round = game.Rounds.front();
        REQUIRE(game.AddPlayer(round, player, game.Groups.front(), player->Hcp, game.GetTeamByUserId(Ids[2]),
            /*order=*/4, /*addToNewTeam=*/false, Handicaps::WHSRoundStatus::NONE, round->DefaultTeeboxId().Men));
    };
    auto const seenByOther = Copy(*Current);
    // The other phone also changes to individual play, so the scores stored for teams come from a
    // format that is no longer played. They must not keep the group at five.
    seenByOther->SetFormatWithDefaultOptions(seenByOther->Rounds.front(), /*primaryGame=*/true, StrokePlayIndividual);
    add(*seenByOther, "henrik.sandell");
    Server.Send("henrik.sandell", PathOf(*Current), Lark::Json::Write(*seenByOther, {.ForRequest = true}));
    add(*Current, "maja.forsell");
    Settle();
    REQUIRE(Current->Groups.size() == 2);
    CHECK(Group()->GetPlayers().size() == 4);
    CHECK(Current->Groups.back()->GetPlayers().size() == 1);
}

TEST_CASE_FIXTURE(RoundTest, "Whoever was added and removed again without a network leaves no scores behind")
{
    Start(StrokePlayIndividual, 1);
    Server.Disconnect();
    auto const golfer = Game::GameFixture::MakePlayer(Server.UserId("henrik.sandell"));
    REQUIRE(Current->AddPlayer(Round(), golfer, Group(), golfer->Hcp, nullptr, /*order=*/2, /*addToNewTeam=*/true,
        Handicaps::WHSRoundStatus::NONE, Round()->DefaultTeeboxId().Men));
    Testing::EnterScore(*Current, golfer->UserId, 1, 6);
    // The addition and its score become a change of their own before the removal. No server has
    // seen either, so the removal has to cancel the score that is still waiting.
    Settle();
    Current->DeletePlayer(golfer->UserId);
    Settle();
    Server.Restore();
    CHECK(WaitUntil([&] { return !Games.Sync.Hold(Current)->Local()->HasMarks(); }));
    CHECK(Current->PlayedHoles.empty());
}

TEST_CASE_FIXTURE(RoundTest, "A team that two phones have put into two groups is none any more")
{
    Start(Game::GameFormat::MatchPlayBetterBall, 2);
    auto const seenByOther = Copy(*Current);
    auto const moved = seenByOther->GetPlayer(Ids[1]);
    // Read before the player is deleted from the group, as handicap, its status and the tee are
    // carried over to the new one.
    auto const place = seenByOther->Groups.front()->GetPlayer(Ids[1]);
    seenByOther->Groups.front()->DeletePlayer(Ids[1]);
    Game::GroupUtils::AddGroupToRound(*seenByOther, seenByOther->Rounds.front(), /*ignoreEvent=*/true)
        ->AddPlayer(moved, place.Hcp, /*order=*/1, place.HcpStatus, place.TeeboxId);
    Server.Send("henrik.sandell", PathOf(*Current), Lark::Json::Write(*seenByOther, {.ForRequest = true}));
    Current->SetDescription("Loser pays");
    Settle();
    REQUIRE(Current->Groups.size() == 2);
    CHECK(Current->Groups.back()->HasPlayer(Ids[1]));
    // Both golfers began as one team. Current never made the move itself and has to end the team
    // on taking it over.
    CHECK(Current->GetPlayer(Ids[0])->Team.Id != Current->GetPlayer(Ids[1])->Team.Id);
}

TEST_CASE_FIXTURE(RoundTest, "Who joins while the organiser fills the same team moves to the next free place")
{
    // With one golfer, the first to join fills the team and the other goes to the opposing team:
    // three in one group. With three, the first to join makes the group full, so the other needs
    // another group.
    int golfers = 1;
    size_t groups = 1;
    bool haveScored = false, hasOtherEnded = false, isOtherPlayed = false;
    SUBCASE("in the other team") {}
    SUBCASE("in a new group")
    {
        golfers = 3;
        groups = 2;
        SUBCASE("") {}
        SUBCASE("although both have scores, which would change the result of a team of three") { haveScored = true; }
        SUBCASE("rather than in one that has ended its round")
        {
            hasOtherEnded = true;
            groups = 3;
        }
        SUBCASE("rather than in the team of somebody else, for which the scores would count")
        {
            haveScored = isOtherPlayed = true;
            groups = 3;
        }
    }
    Start(Game::GameFormat::MatchPlayBetterBall, golfers);
    for (int player = 0; haveScored && player < golfers; ++player)
        Enter(player, 1, 1, 5);
    if (hasOtherEnded) {
        // An empty group would have room, but its round is over, so the newcomer has to pass it by
        // and get a third.
        Game::GroupUtils::AddGroupToRound(*Current, Round(), /*ignoreEvent=*/false)->Status =
            Game::RoundGroupStatus::Closed;
        Settle();
    }
    auto const placeIn = [&](Game::GameEvent& game, Game::RoundGroupPtr const& group, std::string_view golfer) {
        auto const player = Game::GameFixture::MakePlayer(Server.UserId(golfer));
        auto const round = game.Rounds.front();
        // The last team of the group is the one both phones aim at. A group without teams passes
        // null.
        auto const teams = game.GetTeamsByGroupId(group->Id());
        REQUIRE(game.AddPlayer(round, player, group, player->Hcp, teams.empty() ? nullptr : teams.back(),
            /*order=*/golfers + 1, /*addToNewTeam=*/false, Handicaps::WHSRoundStatus::NONE,
            round->DefaultTeeboxId().Men));
    };
    auto const place = [&](Game::GameEvent& game, std::string_view golfer) {
        placeIn(game, game.Groups.front(), golfer);
    };
    if (isOtherPlayed) {
        // A golfer without a score, whose team has a free place. Scores brought into it would
        // count for that team, so a third group is expected.
        placeIn(*Current, Game::GroupUtils::AddGroupToRound(*Current, Round(), /*ignoreEvent=*/false), "amina.yusuf");
        Settle();
    }
    auto const seenByOther = Copy(*Current);
    place(*seenByOther, "henrik.sandell");
    Server.Send("henrik.sandell", PathOf(*Current), Lark::Json::Write(*seenByOther, {.ForRequest = true}));

    auto const enter = [&](Game::GameEvent& scored, std::string_view golfer) {
        if (haveScored)
            REQUIRE(Testing::EnterScore(scored, Server.UserId(golfer), 1, 4));
    };
    enter(*seenByOther, "henrik.sandell");
    // The scores follow in a request of their own, after the one that has made their player known
    // to the server.
    if (haveScored)
        Server.Send("henrik.sandell", PathOf(*Current, "/playedholes"), Lark::Json::Write(seenByOther->PlayedHoles));
    place(*Current, "maja.forsell");
    enter(*Current, "maja.forsell");
    Settle();
    CHECK(Current->Players.size() == size_t(golfers) + 2 + isOtherPlayed);
    // Five scores with three golfers: theirs and one from each newcomer. The golfer in the other
    // group has none.
    CHECK(Current->PlayedHoles.size() == (haveScored ? size_t(golfers) + 2 : 0));
    CHECK(Current->Groups.size() == groups);
    CHECK(Group()->GetPlayers().size() == (golfers == 1 ? 3 : 4));
    CHECK(Current->Groups.back()->GetPlayers().size() == (golfers == 1 ? 3 : 1));
    for (auto const& team : Current->Teams)
        CHECK(Current->GetPlayersByTeamId(team->Id).size() <= 2);
    CHECK(Games.LocalEventStore.GetLocalGames().empty());
}

TEST_CASE_FIXTURE(RoundTest, "A game with a score is sent, although the last page of its set-up was never left")
{
    Start(StrokePlayIndividual, 1);
    // The game is set back after Start, so the score alone has to mark it as configured and get it
    // sent.
    Current->SetIsConfigured(false);
    Enter(0, 1, 1, 4);
    CHECK(Current->IsConfigured());
    CHECK(Games.LocalEventStore.GetLocalGames().empty());
}

}
