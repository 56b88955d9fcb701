/*
 * Tests the services behind tournaments and Red-vs-Blue events: making rounds, changing formats,
 * filling teams, deleting, and sending to the server. Most tests call the functions directly and
 * then look at the game, the current round or the server, with few taps. An awaited call that
 * returns an error counts as true, so a negated one means success; calls that return a value are
 * asked with HasError instead. What is made on the phone has a negative id until the server gives
 * it its own.
 */
#include "Lark/Tournaments/EventTest.h"

#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/RedVsBlue/Services/RvBUtils.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"

using namespace Lark;
using namespace Lark::Game::GameFormat;
using Tournaments::EventTest;
namespace GameManager = GameSession::GameManager;
namespace RvBUtils = RedVsBlue::RvBUtils;
namespace Tournament = Tournaments::UserTournamentUtils;

TEST_CASE_FIXTURE(EventTest, "A new round of a tournament takes the first round's course and the template's formats")
{
    auto const game = Load("Order of Merit");
    REQUIRE(game->Rounds.size() == 2);
    auto const firstCourse = game->Rounds.front()->CourseId();

    // The course is needed for the new round. When it can't be fetched, the call must fail and
    // leave the two rounds as they were, so that it can be tried again.
    Server.Fail("GET course/*");
    CHECK(Await(Tournament::CreateRoundFromTemplate(game)));
    CHECK(game->Rounds.size() == 2);
    Server.Restore();
    REQUIRE_FALSE(Await(Tournament::CreateRoundFromTemplate(game)));
    auto const round = GameManager::CurrentRound();
    // Not sent yet, but already the current round.
    CHECK(round->Id() < 0);
    CHECK(round->CourseId() == firstCourse);
    CHECK(round->PrimaryGame() == StablefordIndividual);
    CHECK(round->SecondaryGame() == StrokePlayIndividual);
}

TEST_CASE_FIXTURE(EventTest, "A change of format warns of what it costs")
{
    // From is set as the template's format, To is only asked about. The two flags are the expected
    // answers and don't depend on each other.
    struct Case {
        int64_t From, To;
        bool LosesScores, Regroups;
    };
    auto const game = Load("Order of Merit");
    auto const limiter = GameManager::RegisterAutoSyncLimiter();
    // Without a side game only the primary format decides about scores and groups.
    Tournament::SetRoundTemplateGameFormatWithDefaultOptions(game, /*isPrimary=*/false, NoSide);
    CHECK_FALSE(Tournament::ShouldNotifyForScoreLoss(
        game, game->RoundTemplate, /*isPrimary=*/true, StrokePlayScramble2Man)); // None in a round that goes on.
    auto const score = std::make_shared<Game::HoleScore>();
    // The last round is the one that still goes on. The scores of the first don't count here, as
    // the check above has shown.
    score->RoundId = game->Rounds.back()->Id();
    score->UserId = Me;
    score->HoleNumber = 1;
    score->Strokes = 4;
    game->TryAddHoleScore(score, /*ignoreEvents=*/true);
    // Singles to better ball keeps the scores, as each still plays their own ball, but needs
    // pairs. Singles to a scramble costs both. From a scramble of two or a greensome to better
    // ball the pairs stay, while the team's scores fit no single player. A change of counting
    // alone costs nothing.
    for (auto const& [from, to, losesScores, regroups] : {
             Case{StrokePlayIndividual, StablefordIndividual, false, false},
             Case{StrokePlayIndividual, StrokePlayBetterBall, false, true},
             Case{StrokePlayIndividual, StrokePlayScramble2Man, true, true},
             Case{StrokePlayScramble, StablefordScrambleDuplicate, false, false},
             Case{StrokePlayScramble2Man, StrokePlayBetterBall, true, false},
             Case{StrokePlayGreensome, StrokePlayBetterBall, true, false},
             Case{StrokePlayGreensome, StablefordGreensome, false, false},
         }) {
        CAPTURE(from);
        CAPTURE(to);
        // Has to come before both questions, which compare the new format with the one in the
        // template.
        Tournament::SetRoundTemplateGameFormatWithDefaultOptions(game, /*isPrimary=*/true, from);
        CHECK(Tournament::ShouldNotifyForScoreLoss(game, game->RoundTemplate, /*isPrimary=*/true, to) == losesScores);
        CHECK(Tournament::ShouldResetRoundGroups(game, game->RoundTemplate, /*isPrimary=*/true, to) == regroups);
    }
    // A side game in pairs doesn't stay beside larger teams.
    Tournament::SetRoundTemplateGameFormatWithDefaultOptions(game, /*isPrimary=*/true, StrokePlayIndividual);
    // The primary game is single again, so it is the side game's pairs that clash with the larger
    // teams of best ball.
    Tournament::SetRoundTemplateGameFormatWithDefaultOptions(game, /*isPrimary=*/false, StrokePlayBetterBall);
    CHECK(Tournament::ShouldResetRoundGroups(game, game->RoundTemplate, /*isPrimary=*/true, StrokePlayBestBall));
}

TEST_CASE_FIXTURE(EventTest, "The rounds that go on have a tournament's new formats before the server knows of them")
{
    auto const game = Load("Order of Merit");
    auto const limiter = GameManager::RegisterAutoSyncLimiter();
    auto const former = game->Rounds.front()->PrimaryGame();
    // If the first round had the new format already, the check that it keeps its own would say
    // nothing.
    REQUIRE(former != StablefordBetterBall);
    Tournament::SetRoundTemplateGameFormatWithDefaultOptions(game, /*isPrimary=*/true, StablefordBetterBall);
    Tournament::SetRoundTemplateGameFormatWithDefaultOptions(game, /*isPrimary=*/false, NoSide);
    // This round is over, so it keeps the format it was played in; only the last one follows the
    // template.
    CHECK(game->Rounds.front()->PrimaryGame() == former);
    CHECK(game->Rounds.back()->PrimaryGame() == StablefordBetterBall);
    CHECK(game->Rounds.back()->SecondaryGame() == NoSide);
}

TEST_CASE_FIXTURE(EventTest, "Players fill the teams of a tournament one after the other")
{
    auto const game = std::make_shared<Game::GameEvent>(-1, "Pairs", Me, "WHS", DateTime());
    game->RoundTemplate = std::make_shared<Game::RoundTemplate>();
    // Better ball makes teams of two, so the first two players share one and the third begins
    // another.
    Tournament::SetRoundTemplateGameFormatWithDefaultOptions(game, /*isPrimary=*/true, StrokePlayBetterBall);
    Tournament::SetRoundTemplateGameFormatWithDefaultOptions(game, /*isPrimary=*/false, NoSide);
    for (int64_t const id : {1, 2, 3}) {
        auto const player = std::make_shared<Game::Player>();
        player->UserId = id;
        game->AddPlayerToPool(player, /*ignoreEvent=*/true);
        // The first player asks for place 5, the others pass 0 and get the next free one. The
        // second therefore gets 5 + 1 = 6, and the third gets 1 in a team that was empty.
        Tournament::AddPlayerToTeam(game, player, nullptr, id == 1 ? 5 : 0);
    }
    auto const teamOf = [&](int64_t id) { return game->GetPlayer(id)->Team; };
    CHECK(teamOf(2).Id == teamOf(1).Id);
    CHECK(teamOf(2).Order == 6);
    CHECK(teamOf(3).Id != teamOf(1).Id);
    CHECK(teamOf(3).Order == 1);
}

TEST_CASE_FIXTURE(EventTest, "A tournament is deleted only after two questions")
{
    auto const id = IdOf("Order of Merit");
    std::vector<bool> answers;
    // The first question is always passed here; the argument answers the second, so each call
    // tests that answer alone.
    auto const ask = [&](char const* last) {
        Tournament::OpenDeleteConfirmation(1, id, [&](bool isDeleted) { answers.push_back(isDeleted); });
        Tap("Delete tournament");
        REQUIRE(Sees("Delete the tournament?"));
        Tap(last);
        Settle();
    };
    ask("Keep it");
    CHECK(answers == std::vector{false});
    Server.Fail("DELETE game/*");
    ask("Delete tournament");
    // A failed deletion doesn't report at all: neither true nor false is added, and the tournament
    // is still there below.
    CHECK(answers == std::vector{false});
    CHECK(IdOf("Order of Merit") == id);
    Server.Restore();
    ask("Delete tournament");
    CHECK(answers == std::vector{false, true});
    CHECK(IdOf("Order of Merit") == 0);
}

TEST_CASE_FIXTURE(EventTest, "The world's Red-vs-Blue event stands as its singles ended")
{
    auto const standing = Await(Events.GetSuperEventResults(IdOf("Friends' Cup"))).Value();
    REQUIRE(standing.RoundResults.size() == 2);
    CHECK(standing.GetLeftResult().Score + standing.GetRightResult().Score == 4);
    CHECK_FALSE(standing.IsFinished);

    auto const game = Load("Friends' Cup Round 1");
    auto const limiter = GameManager::RegisterAutoSyncLimiter();
    auto const group = game->Groups.back();
    // Slots count from 1, the list of players from 0.
    auto const inSlot = [&](size_t slot) { return game->GetPlayer(group->Players[slot - 1].UserId); };
    // The last argument counts from 0, so 3 means the fourth slot. The match that is found is the
    // team of the player there, as the check below confirms.
    auto const match = RvBUtils::FindTeamForPlayer(*game, group, inSlot(1), /*isTeamGame=*/false, 3);
    REQUIRE(match);
    CHECK(match->Id == inSlot(4)->Team.Id);
    // A name without a number, so that the 4 can only come from the normalising.
    match->SetName("MATCH");
    RvBUtils::NormalizeMatchNames(*game, game->Rounds.front()->Id());
    CHECK(match->Name() == "MATCH 4");
}

TEST_CASE_FIXTURE(EventTest, "A new Red-vs-Blue event gets a round of singles at the home club, with its players")
{
    // The event has to be at the server before a round can be made for it, and the round exists as
    // a game before it is added to the event.
    REQUIRE_FALSE(Await(Events.SyncSuperGame(RvBUtils::CreateSuperGame("Spring Cup", /*isPrivate=*/false))));
    auto const event = Events.CurrentSuperGameEvent();
    // The creator is in the event from the start but on neither side.
    CHECK(event->GetPlayersWithoutTeam().size() == 1);
    auto const round = Await(RvBUtils::CreateRoundForSuperGame(event));
    REQUIRE(!round.HasError());
    REQUIRE(!Await(RvBUtils::AddRoundToSuperGame(round.Value(), event)).HasError());
    Settle();

    auto const game = GameManager::Current();
    CHECK(game->Name() == "Spring Cup Round 1");
    CHECK(game->Parent.Id == event->Id());
    CHECK(game->Rounds.front()->PrimaryGame() == MatchPlayIndividual);
    CHECK(game->Courses.front()->ClubName == Shell::SignedInUser()->HomeClub);
    CHECK(Events.CurrentSuperGameEvent()->Children.size() == 1);
    CHECK(RvBUtils::HasPlayersWithoutSuperTeam(game));
    // The player without a side is listed here, yet the count below leaves them out.
    CHECK(RvBUtils::GetUnassignedPlayers(game, game->Rounds.front(), 0).size() == 1);
    CHECK(RvBUtils::GetUnassignedPlayerCount(game, game->Rounds.front()) == 0);

    // After the first round is removed, the other one moves up.
    CHECK(AddEventRound()->Name() == "Spring Cup Round 2");
    REQUIRE(!Await(Services::Need<Results::UserRoundsService>().DeleteGame(
        game->Id(), /*deleteForAll=*/true, /*newCreatorId=*/0)));
    // The event has to learn that the first round is gone. The remaining one then counts as the
    // first, so the next is "Round 2" again and not "Round 3".
    REQUIRE(!Await(Events.Refresh(/*forceSync=*/false)));
    CHECK(AddEventRound()->Name() == "Spring Cup Round 2");
}

TEST_CASE_FIXTURE(EventTest, "The server takes a new tournament and a new event with their guests")
{
    auto const game = MakeTournament(StrokePlayIndividual, 8, 2);
    // Guests, rounds and the game itself must all have got their ids from the server.
    CHECK_FALSE(game->HasNegativeIds());
    CHECK(game->Players.size() == 8);
    CHECK(game->Rounds.size() == 2);

    MakeEvent(8);
    // Comes before the round is made. With sides, all 8 players count as unassigned, while the
    // player without a side above counted as none.
    TakeSides();
    auto const round = AddEventRound();
    CHECK(RvBUtils::GetUnassignedPlayerCount(round, round->Rounds.front()) == 8);
}

TEST_CASE_FIXTURE(EventTest, "A closed tournament that the server refuses because of one player is sent without them")
{
    auto const maja = Server.UserId("maja.forsell");
    auto const game = MakeTournament(StablefordIndividual, /*playerCount=*/2);
    // From here on the changes stay on the phone, which is what leaves an unsent tournament
    // behind.
    Server.Disconnect();
    // A copy of a player who is already in the game, so that only the id and the name have to be
    // changed.
    auto const player = std::make_shared<Game::Player>(*game->Players.back());
    player->UserId = maja;
    player->FirstName = "Maja";
    game->AddPlayerToPool(player, /*ignoreEvent=*/false);
    game->SetName("Summer Open");
    // The game is closed before the server can refuse it, so the refusal has no open page to
    // appear on.
    GameManager::Clear();
    Open("/landingpage");
    // Both changes are made while the phone is offline. The new player is no longer a friend and
    // lets only friends add them, so the server refuses the game at the first try after the
    // connection returns.
    Server.Send("maja.forsell", "POST 2/user/me/relationship/" + std::to_string(Me) + "/remove");
    Server.ChangeUser("maja.forsell", R"({"AddToGameAudiencePolicy":"friends"})");
    Server.Restore();
    // The unsent game must survive the restart and be offered again, with the one player to leave
    // out.
    Restart();
    REQUIRE(Sees("This round hasn't been sent"));
    Tap("Remove Maja and send");
    Settle();
    CHECK_FALSE(Load("Summer Open")->HasPlayer(maja));
}
