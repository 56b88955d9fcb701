/*
 * Checks the leaderboard: positions, ties, hidden holes and totals of several rounds. A test fills
 * a TestRound, loads it into the engine and mostly compares the board as one line of positions and
 * players. The engine answers for the round that was loaded last, so a change to a round shows on
 * the board after another Load. Par is 72, with 4, 5 and 3 on the first three holes.
 */
#include <doctest/doctest.h>

#include "Scoring/Answer.h"
#include "Scoring/TestRound.h"

using namespace Lark::Scoring;

// "1. 3, t2. 1, t2. 2": the positions and players of a board from the top.
static std::string GetOrder(BoardAnswer const& board)
{
    std::string order;
    // A player without a result has a single space as position, hence the three spaces before
    // player 3 in the first test.
    for (CardAnswer const& card : board.Cards)
        order += (order.empty() ? "" : ", ") + card.Position + " " + std::to_string(card.playerId);
    return order;
}

static std::string GetOrder(TestRound const& round)
{
    round.Load();
    return GetOrder(GetBoard());
}

TEST_CASE("A board goes from the best result to the worst, with those who have none behind")
{
    TestRound round;
    round.Players = {
        {.Id = 1, .Scores = "5 5"},
        {.Id = 2, .Scores = "4 5", .Status = "withdrawn"},
        {.Id = 3},
        {.Id = 4, .Scores = "4 5", .Status = " "},
        {.Id = 5, .Scores = "5 5 3"},
        {.Id = 6, .Scores = "4 x"},
        {.Id = 7, .Scores = "6 5"},
        {.Id = 8, .Scores = "3 5", .Status = "DQ"},
    };
    // Players 5 and 1 are one over par and share the place; 5, with three holes played, is listed
    // above 1 with two. The blank status of player 4 counts as none, while 2 and 8 go to the end
    // in spite of their scores.
    CHECK(GetOrder(round) == "1. 4, t2. 5, t2. 1, 4. 7,   3, - 6, WD 2, DQ 8");
}

TEST_CASE("Ties are broken once everybody concerned has finished")
{
    std::string const level = "4 5 3 4 4 3 4 5 4 4 3 5 4 4 3 4 5 4";
    TestRound round;
    round.Params = {{"HCP", "1"}};
    round.Players = {
        {.Id = 1, .Handicap = 10, .Scores = "5 5 3 4 4 3 4 5 4 4 3 5 4 4 3 4 5 3"}, // Last nine -1.
        {.Id = 2, .Handicap = 9.5, .Scores = "4 5 3 4 4 3 4 5 4 4 3 5 4 4 3 4 5 4"},
        {.Id = 3, .Handicap = 9.8, .Scores = "4 5 3 4 4 3 4 5 4 5 3 5 3 4 3 4 5 4"}, // Last six -1.
        {.Id = 4, .Handicap = 9.5, .Scores = "4 5 3 4 4 3 4 5 4 4 3 5 4 4 3 4 5 4"},
    };
    auto const getOrder = [&](char const* rule) {
        round.Params["TIEBREAK"] = rule;
        return GetOrder(round);
    };
    // Everybody has 72 strokes, as HCP=1 keeps handicaps out of the score. Without a rule the tie
    // stands.
    CHECK(GetOrder(round) == "t1. 1, t1. 2, t1. 3, t1. 4");
    CHECK(getOrder("1") == "t1. 2, t1. 4, 3. 3, 4. 1"); // The lower handicap.
    // Player 1 has 35 on the last nine against 36; player 3 then has 23 on the last six against
    // 24. Players 2 and 4 have the same card and stay tied.
    CHECK(getOrder("2") == "1. 1, 2. 3, t3. 2, t3. 4"); // Countback.

    round.Params["show_tied_positions"] = "1";
    // The rule still sorts the players, but they show the position they share.
    CHECK(getOrder("2") == "t1. 1, t1. 3, t1. 2, t1. 4");

    round.Params["show_tied_positions"] = "0";
    round.Players[3].Scores = "4 5 3 4";
    // Player 4 is level with the others after four holes, so the countback has to wait.
    CHECK(getOrder("2") == "t1. 1, t1. 2, t1. 3, t1. 4");
}

TEST_CASE("Countback in net stroke play takes the same part of the handicap off as of the round")
{
    TestRound round;
    round.Params = {{"TIEBREAK", "2"}};
    // Both are net 72. On the last nine 40 - 4 beats 38 - 1, whatever strokes fell there.
    round.Players = {
        {.Id = 1, .Handicap = 2, .Scores = "4 5 3 4 4 3 4 5 4 5 3 5 4 4 3 4 5 5"},
        {.Id = 2, .Handicap = 8, .Scores = "5 6 4 5 4 3 4 5 4 5 4 6 5 4 3 4 5 4"},
    };
    // Without a share of the handicap, 38 strokes would beat 40 and the order would turn round.
    CHECK(GetOrder(round) == "1. 2, 2. 1");
}

TEST_CASE("The playing handicap may break a tie")
{
    TestRound round;
    round.Params = {{"TIEBREAK", "3"}, {"HCP_PERCENTAGE", "100"}};
    std::string const nine = "4 5 3 4 4 3 4 5 4";
    round.Holes = 1;
    round.Players = {
        {.Id = 1, .Handicap = 2, .Scores = "5 5 3 4 4 3 4 5 4"}, {.Id = 2, .Handicap = 0.8, .Scores = nine}};
    // Nine holes take half the handicap: 1 stays 1, and 0.4 is rounded to 0. That makes 37 - 1 and
    // 36 - 0, both 36, and the playing handicap of 0 wins.
    CHECK(GetOrder(round) == "1. 2, 2. 1");
}

TEST_CASE("Nine holes have a card of nine holes and two valid halves")
{
    TestRound round;
    round.Holes = 3;
    round.Players = {{.Id = 1, .Handicap = 9, .Scores = "4 3 5 4 4 3 4 5 5"}};
    round.Load();
    CardAnswer const card = GetBoard().Cards[0];
    CHECK(card.holesType == 2);
    REQUIRE(card.Holes.size() == 9);
    CHECK(card.Holes[0].handicap == 10); // Hole 10.
    // Ordinary playing handicaps are negative in the engine: half of 9 is rounded up to 5 and
    // comes as -5.
    CHECK(card.phcp == -5); // 4.5
    CHECK(card.outPar == 0);
    CHECK(card.inPar == 36);
    CHECK(card.inScore == 37);
    // The first nine aren't played in this round, yet that half has to count as valid.
    CHECK(card.hasValidResultOut);
    CHECK(card.hasValidResultIn);
    CHECK(card.Thru == "F");
}

TEST_CASE("What other groups do on their last holes is kept secret")
{
    std::string const score = "4 5 3 4 4 3 4 5 4 4 3 5 4 4 3 3 4 3";
    TestRound round;
    round.HiddenFinalHoles = 2;
    round.Players = {{.Id = 1, .Scores = score}, {.Id = 2, .Scores = score, .Group = 2},
        {.Id = 3, .Scores = score, .Group = 3}, {.Id = 4, .Scores = "4", .Group = 4}};
    round.StartHoles = {{3, 10}};
    round.Load();
    BoardAnswer const board = GetBoard();
    CHECK(board.GetCard(1).ToPar == "-3");
    CHECK_FALSE(board.GetCard(1).hasHiddenHoles);

    CardAnswer const other = board.GetCard(2);
    // Holes 16, 17 and 18 were one under par each. With the last two hidden one of these strokes
    // remains, and the last nine add up to 26 over seven holes.
    CHECK(other.ToPar == "-1");
    CHECK(other.Thru == "16");
    CHECK(other.hasHiddenHoles);
    CHECK(other.Holes[16].isHidden);
    CHECK(other.Holes[16].score == GE_HOLE_NO_RESULT);
    CHECK(other.Holes[16].netScore == GE_HOLE_NOT_PLAYED);
    CHECK(other.inScore == 26);

    CHECK(board.GetCard(3).Holes[8].isHidden); // Those who started on the tenth finish on the ninth.
    CHECK_FALSE(board.GetCard(3).Holes[17].isHidden);
    CHECK_FALSE(board.GetCard(4).hasHiddenHoles); // Not there yet.
}

TEST_CASE("Events of several rounds are ranked by all of them")
{
    TestRound round;
    round.Players = {{.Id = 1, .Scores = "4 5"}, {.Id = 2, .Scores = "5 5"}, {.Id = 3}, {.Id = 4, .Scores = "3 5"}};
    round.EarlierRounds = {{1, 1, "+3"}, {2, 1, "-1"}, {3, 1, "E"}, {4, 1, "-", 0}};
    round.Load();
    BoardAnswer const board = GetBoard();
    // Player 2 has -1 and +1, player 3 has E and no score yet: both are level.
    CHECK(GetOrder(board) == "t1. 2, t1. 3, 3. 1, - 4"); // Player 4 has missed the first round.
    CHECK(board.GetCard(1).TotalToPar == "+3");
    CHECK(board.GetCard(1).ToPar == "E");
    CHECK(board.GetCard(3).TotalToPar == "E");
    CHECK(board.GetCard(4).TotalToPar == "-");

    // A later round that has begun for some is in their total, and nobody else is late for it.
    round.EarlierRounds.push_back({1, 3, "-4", 9});
    round.Load();
    CHECK(GetOrder(GetBoard()) == "1. 1, t2. 2, t2. 3, - 4");

    // Player 2 has no place in it.
    round.EarlierRounds.push_back({2, 3, "-", 0});
    round.Load();
    // An entry with 0 holes takes player 2 out of the ranking. Player 3 has no entry for that
    // round and keeps a place.
    CHECK(GetOrder(GetBoard()) == "1. 1, 2. 3, - 2, - 4");
}

TEST_CASE("Who has the same total after several rounds is ahead with the better last one, on the board of each")
{
    // Player 1 has the better last nine holes, player 2 the better round.
    TestRound round;
    round.Params["TIEBREAK"] = "2";
    round.Players = {{.Id = 1, .Scores = "5 6 4 5 4 3 4 5 4 4 3 5 4 4 3 3 4 3"},
        {.Id = 2, .Scores = "4 5 3 4 4 3 4 5 4 4 3 5 4 4 3 3 4 4"}};
    round.EarlierRounds = {{1, TestRoundId - 1, "-3"}, {2, TestRoundId - 1, "E"}};
    round.Load();
    // Both total -2: player 1 with -3 and +1, player 2 with E and -2. This round is the last, so
    // its result counts before its last nine holes.
    CHECK(GetOrder(GetBoard()) == "1. 2, 2. 1");

    // Now it is the first round, and player 1 has the better one after it.
    round.EarlierRounds = {{1, TestRoundId + 1, "-3"}, {2, TestRoundId + 1, "E"}};
    round.Load();
    CHECK(GetOrder(GetBoard()) == "1. 1, 2. 2");

    // Nothing is decided while that round is under way.
    round.EarlierRounds[1].Holes = 17;
    round.Load();
    CHECK(GetOrder(GetBoard()) == "t1. 1, t1. 2");

    // Where all rounds are equal, only the holes of the last one decide, or the handicaps that were played off there.
    round.Players[0].Scores = "5 5 3 4 4 3 4 5 4 4 3 5 4 4 3 3 4 3";
    round.Players[1].Handicap = 0.3;
    for (char const* rule : {"1", "2"}) {
        round.Params["TIEBREAK"] = rule;
        round.EarlierRounds = {{1, TestRoundId - 1, "E"}, {2, TestRoundId - 1, "E"}};
        round.HasLaterRound = false;
        round.Load();
        CHECK(GetOrder(GetBoard()) == "1. 1, 2. 2");
        round.EarlierRounds = {{1, TestRoundId + 1, "E"}, {2, TestRoundId + 1, "E"}};
        round.HasLaterRound = true;
        round.Load();
        // Another round is the last one now, so the handicaps and holes of this one decide
        // nothing.
        CHECK(GetOrder(GetBoard()) == "t1. 1, t1. 2");
    }
}

TEST_CASE("Before the last round, or if nobody plays it, its board has the same places as that of the round before")
{
    std::string const card = "4 5 3 4 4 3 4 5 4 4 3 5 4 4 3 3 4 ";
    for (char const* rule : {"1", "2"}) { // Handicaps and holes would put player 2 ahead.
        CAPTURE(rule);
        TestRound first;
        first.Params["TIEBREAK"] = rule;
        first.Players = {
            {.Id = 1, .Handicap = 0.3, .Scores = card + "4"}, {.Id = 2, .Scores = "5" + card.substr(1) + "3"}};
        first.HasLaterRound = true;
        first.Load();
        // Both have 70 strokes. Player 2 has 33 on the last nine against 34, but a round is still
        // to come.
        CHECK(GetOrder(GetBoard()) == "t1. 1, t1. 2");

        TestRound last;
        last.Params["TIEBREAK"] = rule;
        last.Players = {{.Id = 1, .Handicap = 0.3}, {.Id = 2}};
        last.EarlierRounds = {{1, TestRoundId - 1, "E"}, {2, TestRoundId - 1, "E"}};
        last.Load();
        CHECK(GetOrder(GetBoard()) == "t1. 1, t1. 2");
    }

    TestRound third; // The second round was better for player 2.
    third.Params["TIEBREAK"] = "2";
    third.Players = {{.Id = 1}, {.Id = 2}};
    third.EarlierRounds = {
        {1, TestRoundId - 2, "-1"}, {2, TestRoundId - 2, "+1"}, {1, TestRoundId - 1, "+1"}, {2, TestRoundId - 1, "-1"}};
    third.Load();
    // Both total E and this round has no scores, so the round before it decides: -1 beats +1.
    CHECK(GetOrder(GetBoard()) == "1. 2, 2. 1");
}
