/*
 * Hands games to the scoring engine through GameEngineBridge and reads leaderboards, results and
 * matches back. The bridge works through static calls on one current game, so each case loads its
 * own before it asks. LoadGame returns an error or nothing, which is why success is checked with
 * REQUIRE_FALSE. The last case needs no game and checks the texts that ScoreUtils makes of single
 * scores.
 */
#include <doctest/doctest.h>

#include "Lark/Game/GameFixture.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Operations/ScoreUtils.h"

using namespace Lark;
using namespace Lark::Game;

namespace {

struct Scored : GameFixture {
    using GameFixture::GameFixture;

    // Everybody has the same on each of the first holes.
    void Enter(int64_t userId, int holes, int strokes)
    {
        // A score for a hole that has one already takes its place, which the case of the refused
        // game relies on.
        for (int hole = 1; hole <= holes; ++hole) {
            auto const score = std::make_shared<HoleScore>();
            score->RoundId = 9;
            score->UserId = userId;
            score->HoleNumber = hole;
            score->Strokes = strokes;
            Game->TryAddHoleScore(score, false);
        }
    }
};

}

TEST_CASE("The engine scores a round of the game")
{
    Scored scored;
    auto const group = scored.AddGroupOf({1, -2});
    scored.Enter(1, 18, 5);
    scored.Enter(-2, 9, 4);
    REQUIRE_FALSE(GameEngineBridge::LoadGame(*scored.Game, 9, group->Id()));

    auto const board = GameEngineBridge::GetLeaderboard(true);
    REQUIRE(board);
    REQUIRE(board->Players.size() == 2);
    CHECK_FALSE(board->IsMatchplay());
    // The card is looked up by its player, so the test doesn't depend on the order of the board.
    auto const card = std::ranges::find(board->Players, 1, [](auto const& card) { return card->PlayerId; });
    REQUIRE(card != board->Players.end());
    // Nine holes with 5 strokes make 45, and the pars 4, 5, 3 three times over make 36.
    CHECK((*card)->OutScore == 45);
    CHECK((*card)->OutPar == 36);
    REQUIRE((*card)->Holes[17]);
    CHECK((*card)->Holes[17]->Score == "5");
    CHECK((*card)->Holes[0]->Handicap == 1);
    // The guest has played nine holes, so there is a result for hole 1 and none for hole 12.
    CHECK(GameEngineBridge::GetResult(-2, 1, true).has_value());
    CHECK_FALSE(GameEngineBridge::GetResult(-2, 12, true).has_value());
    CHECK(GameEngineBridge::GetPluginStatus().ActiveEventId == 5001);

    GameEngineBridge::ClearCurrentGame();
    CHECK_FALSE(GameEngineBridge::GetResult(1, 1, true).has_value());
}

TEST_CASE("A match is read with its standing after each hole")
{
    Scored scored(Game::GameFormat::MatchPlayIndividual);
    // Without handicaps the lower number of strokes wins the hole.
    scored.Round->PrimaryConfig.UseHandicaps = false;
    auto const group = scored.AddGroupOf({1, 2});
    scored.Enter(1, 10, 3);
    scored.Enter(2, 10, 5);
    REQUIRE_FALSE(GameEngineBridge::LoadGame(*scored.Game, 9, group->Id()));
    auto const board = GameEngineBridge::GetLeaderboard(true);
    REQUIRE(board);
    // The match is found through its right player as well.
    auto const match = board->GetMatchUp(2);
    REQUIRE(match);
    CHECK(match->LeftPlayerId == 1);
    CHECK(match->Winner == MatchPlayWinner::Left);
    CHECK(match->IsEnded);
    // Player 1 wins every hole played. After nine holes the lead of 9 equals the 9 left; after the
    // tenth it is 10 with 8 to play, which ends the match.
    CHECK(match->WinScore == "10&8");
    CHECK(match->GetHole(3)->Leader == MatchPlayWinner::Left);
    CHECK(match->GetHole(3)->RightPlayerScore == "5");
    // A hole that wasn't played gives a space, not an empty text.
    CHECK(match->GetHole(12)->LeftPlayerScore == " ");
}

TEST_CASE("A game that the engine refuses is an error and leaves no old results")
{
    Scored scored;
    scored.AddGroupOf({1});
    scored.Enter(1, 3, 5);
    REQUIRE_FALSE(GameEngineBridge::LoadGame(*scored.Game, 9, 0));
    // Spoils the score of hole 1 alone, after a load that worked, so there are old results to
    // lose.
    scored.Enter(1, 1, 100000);
    auto const error = GameEngineBridge::LoadGame(*scored.Game, 9, 0);
    CHECK(error == Error::GameEngineLoadGameFailed());
    REQUIRE(error);
    CHECK(error->Source == "GameEngineBridge::LoadGame");
    CHECK(GameEngineBridge::GetLeaderboard(true) == nullptr);

    // Makes the game acceptable again, so the next failure, for want of groups, also has results
    // to drop.
    scored.Enter(1, 1, 5);
    REQUIRE_FALSE(GameEngineBridge::LoadGame(*scored.Game, 9, 0));
    // The temporary fixture lives until the end of this statement, long enough for the call.
    CHECK(GameEngineBridge::LoadGame(*GameFixture().Game, 9, 0) == Error::GameHasNoGroups());
    CHECK(GameEngineBridge::GetLeaderboard(true) == nullptr);
}

TEST_CASE("Scores are shown as their format counts them")
{
    using namespace ScoreUtils;
    CHECK(GetScore(true, true, false, 0) == "-");
    // Counted from par, 0 is "E" and a number above par gets a plus sign.
    CHECK(GetScore(true, false, true, 0) == "E");
    CHECK(GetScore(true, false, true, 3) == "+3");
    CHECK(GetScore(true, false, true, -1) == "-1");
    CHECK(GetScore(false, false, false, 3) == "-");
    CHECK(GetScore(false, false, false, HoleNotPlayed) == " ");
    CHECK(GetNetScore(false, true, true, HoleNoResult) == "0");
    CHECK(GetNetScore(true, false, true, 4) == "4");
    CHECK(GetNetScore(false, false, true, 4) == "-");
    CHECK(ToScoreString(-1).empty());
    CHECK(ToParStringToColor("-3") != ToParStringToColor("E"));
}
