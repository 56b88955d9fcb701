/*
 * Checks how matches are scored and shown: the standing, the end, the winner, the strokes given
 * and the card of each hole. A test describes a round, often through MakeSingles, and GetMatch
 * loads it and hands back its one match. That load replaces the game in the library, so GetBoard,
 * GetResult and the ge_plugin calls after it answer for the round loaded last, and a change to the
 * round has no effect until it is loaded again. In the score texts x is a ball picked up and s a
 * hole that the sides have shared.
 */
#include <doctest/doctest.h>

#include "Scoring/Answer.h"
#include "Scoring/TestRound.h"

using namespace Lark::Scoring;

static std::string const Pars = "4 5 3 4 4 3 4 5 4 4 3 5 4 4 3 4 5 4";

static TestRound MakeSingles(std::string const& left, std::string const& right)
{
    TestRound round;
    round.Format = 23;
    round.Players = {{.Id = 1, .Scores = left}, {.Id = 2, .Scores = right}};
    // In singles one team entry holds both opponents, the first of them on the left; with
    // partners, as further down, each side has an entry of its own.
    round.Teams = {{.Id = 100, .Players = {1, 2}}};
    return round;
}

static MatchAnswer GetMatch(TestRound const& round)
{
    round.Load();
    BoardAnswer const board = GetBoard();
    REQUIRE(board.Matches.size() == 1);
    return board.Matches[0];
}

TEST_CASE("How a match stands")
{
    struct {
        std::string Case;
        std::string Left;
        std::string Right;
        std::string Score;
        bool IsEnded;
        int Winner;
        std::string Thru;
    } const cases[]{
        {"not started", "", "", "AS", false, GE_WINNER_TIED, "0"},
        {"one side up", "3 5", "4 5", "1 up", false, GE_WINNER_LEFT, "2"},
        {"level again", "3 6", "4 5", "AS", false, GE_WINNER_TIED, "2"},
        {"a hole waits for the other side", "3 5", "4", "1 up", false, GE_WINNER_LEFT, "1"},
        {"who picks up loses the hole", "x", "9", "1 up", false, GE_WINNER_RIGHT, "1"},
        {"both pick up", "x 4", "x 5", "1 up", false, GE_WINNER_LEFT, "2"},
        {"both share a hole that one has played", "4 3 s", "5 s 3", "1 up", false, GE_WINNER_LEFT, "3"},
        {"won before the last hole", "4 5 3 4 4 3 4 5 4 4 3 5 4 3 2 3", Pars, "3&2", true, GE_WINNER_LEFT, "F"},
        {"dormie is not won", "4 5 3 4 4 3 4 5 4 4 3 5 4 4 2 3", Pars, "2 up", false, GE_WINNER_LEFT, "16"},
        {"won on the last hole", "4 5 3 4 4 3 4 5 4 4 3 5 4 4 3 4 5 3", Pars, "1 up", true, GE_WINNER_LEFT, "F"},
        {"halved", Pars, Pars, "AS", true, GE_WINNER_TIED, "F"},
    };
    // The 3&2 comes from holes 14, 15 and 16, each won by a stroke: three up with two to play. The
    // dormie case wins just the last two of these and is two up with two to play, so the other
    // side can still level.
    for (auto const& test : cases) {
        CAPTURE(test.Case);
        MatchAnswer const match = GetMatch(MakeSingles(test.Left, test.Right));
        CHECK(match.leftPlayerId == 1);
        CHECK(match.rightPlayerId == 2);
        CHECK(match.Score == test.Score);
        CHECK(match.ended == test.IsEnded);
        CHECK(match.winner == test.Winner);
        CHECK(match.Thru == test.Thru);
    }
}

TEST_CASE("Holes that a match has left cost nobody the result of the side game, unless others have played them")
{
    std::string const sixteen = "4 5 3 4 4 3 4 5 4 4 3 5 4 4 3 4 ";
    TestRound round = MakeSingles(sixteen + "s s", sixteen + "s s");
    round.SideFormat = 2;
    auto const getSideCard = [&] {
        round.Load();
        return GetBoard(false).GetCard(1);
    };
    CHECK(getSideCard().ToPar == "E");
    CHECK(getSideCard().Thru == "16");
    round.SideFormat = 3;
    CHECK(getSideCard().Score == "32");
    CHECK(getSideCard().ToPar == "E");

    round.Players.push_back({.Id = 3, .Scores = Pars, .Group = 2});
    CHECK(getSideCard().Score == "32");
    // Player 3 in another group has played 17 and 18, so these holes now count against player 1 as
    // well: two points missing on each make +4, and stroke play below has no result at all.
    CHECK(getSideCard().ToPar == "+4");
    round.SideFormat = 2;
    CHECK(getSideCard().Score == "-");
}

TEST_CASE("The card of a match shows the standing after every hole that the match needed")
{
    // Left wins holes 13, 14 and 15, right nothing; both play on.
    MatchAnswer const match = GetMatch(MakeSingles("4 5 3 4 4 3 4 5 4 4 3 5 3 3 2 4 6 x", Pars));
    REQUIRE(match.Holes.size() == 18);
    CHECK(match.Holes[0].Standing == "AS");
    CHECK(match.Holes[12].Standing == "1 up");
    CHECK(match.Holes[12].holeWinner == GE_WINNER_LEFT);
    // Three up with three to play is not yet a win; the halved hole 16 makes it one.
    CHECK(match.Holes[14].Standing == "3 up");
    CHECK(match.Holes[15].Standing == "3&2"); // As the match itself says, so that the deciding hole is found.
    CHECK(match.Holes[16].Standing == "-");
    CHECK(match.Holes[16].holeWinner == GE_WINNER_TIED); // Played for pleasure.
    CHECK(match.Holes[17].currentLeader == GE_WINNER_LEFT); // Decided it is all the same.
    CHECK(match.Holes[17].leftPlayerScore == GE_HOLE_NO_RESULT);
    CHECK(match.scorecard.outPar == 36);
    CHECK(match.scorecard.leftPlayerOutScore == 36);
    // The 6 on hole 17 counts although the match was over: 4 3 5 3 3 2 4 and 6 make 30. The ball
    // picked up on the last hole adds nothing.
    CHECK(match.scorecard.leftPlayerInScore == 30);
    CHECK(GetResult(1, 13) == "1 up");
    CHECK(GetResult(2, 13) == "1 down");
    CHECK(GetResult(2, 17) == "none");
}

TEST_CASE("A match follows the order in which its group plays")
{
    TestRound round = MakeSingles("4 5 3 4 4 3 4 5 4 3 2 4 3 3 2 3 4 3", "4 5 3 4 4 3 4 5 4 4 3 5 4 4 3 4 5 4");
    // The scores are listed by hole number all the same. Left wins 10 to 18 and is nine up with
    // nine to play, which is not enough; hole 1, the tenth to be played, leaves eight.
    round.StartHoles = {{1, 10}};
    MatchAnswer const match = GetMatch(round);
    CHECK(match.Score == "9&8"); // Nine up after the nine holes played first, and one more halved.
    CHECK(match.Holes[0].Standing == "9&8");
    CHECK(match.Holes[1].Standing == "-");
}

TEST_CASE("The players may name the winner of a match that play has not decided")
{
    TestRound round = MakeSingles(Pars, Pars);
    // The entries go by player id. Here 18 names that player the winner and -1 does not.
    round.MatchEnd = {{1, -1}, {2, 18}};
    MatchAnswer match = GetMatch(round);
    CHECK(match.winner == GE_WINNER_RIGHT);
    CHECK(match.Score == "1 up");
    CHECK(match.Holes[17].currentLeader == GE_WINNER_TIED); // It can be asked again.

    round.MatchEnd = {{1, -1}, {2, -1}};
    match = GetMatch(round);
    CHECK(match.winner == GE_WINNER_TIED);
    CHECK(match.ended);

    round = MakeSingles("4 5", "4 4");
    // Right is one up after two holes, yet left wins: what the players say goes before the
    // standing, and so does the withdrawal below.
    round.MatchEnd = {{1, 18}, {2, -1}};
    match = GetMatch(round);
    CHECK(match.winner == GE_WINNER_LEFT); // Conceded.
    CHECK(match.ended);

    round = MakeSingles("4 5", "4 4");
    round.Players[1].Status = "withdrawn";
    match = GetMatch(round);
    CHECK(match.winner == GE_WINNER_LEFT);
    CHECK(match.ended);
}

TEST_CASE("In a match the others receive the difference to the lowest handicap")
{
    TestRound round = MakeSingles("4", "4");
    round.Players[0].Handicap = 21;
    round.Players[1].Handicap = 5;
    round.Params = {{"MATCHPLAY_HANDICAPS_INDIVIDUAL", "1"}};
    round.Load();
    CHECK(ge_plugin_get_advance_for_hole(1, 6) == 1); // Index 15 of 16 strokes.
    CHECK(ge_plugin_get_advance_for_hole(1, 3) == 0); // Index 17.
    CHECK(ge_plugin_get_advance_for_hole(2, 7) == 0);
    CHECK(GetBoard().GetCard(1).phcp == -21);

    // Now both get their full handicap: 21 strokes are one on each hole and a second on index 1 to
    // 3, and 5 strokes fall on index 1 to 5.
    round.Params = {{"MATCHPLAY_HANDICAPS_INDIVIDUAL", "0"}};
    round.Load();
    CHECK(ge_plugin_get_advance_for_hole(1, 7) == 2);
    CHECK(ge_plugin_get_advance_for_hole(2, 7) == 1);
}

TEST_CASE("Partners count their better ball, once everybody is in")
{
    TestRound round;
    round.Format = 24;
    round.Players = {
        {.Id = 1, .Scores = "5 5"},
        {.Id = 2, .Scores = "4 6"},
        {.Id = 3, .Scores = "5 5"},
        {.Id = 4, .Scores = "5"},
    };
    round.Teams = {{.Id = 100, .Players = {1, 2}}, {.Id = 101, .Players = {3, 4}}};
    MatchAnswer match = GetMatch(round);
    CHECK(match.leftPlayerId == 100);
    CHECK(match.rightPlayerId == 101);
    CHECK(match.Score == "1 up");
    CHECK(match.Thru == "1"); // Player 4 is still on the second hole.
    CHECK(match.Holes[0].leftPlayerScore == 4);
    CHECK(GetBoard().Cards.size() == 4);
    CHECK(GetResult(4, 1) == "1 down");

    for (auto& player : round.Players)
        player.Scores = "4 5 3";
    // Now two holes behind, where one hole behind held the match up above; the partner's ball
    // stands for the side alone.
    round.Players[3].Scores = "4"; // A partner who has gone home.
    match = GetMatch(round);
    CHECK(match.Thru == "3");

    // Left wins the third hole by 3 to 4. The s of player 4 does not halve it, as the partner has
    // played it out.
    round.Players[2].Scores = "4 5 4";
    round.Players[3].Scores = "4 5 s"; // The sides have shared what was open.
    CHECK(GetMatch(round).Score == "1 up");
}

TEST_CASE("Of two partners who are level after handicap the card shows who took fewer strokes")
{
    TestRound round;
    round.Format = 24;
    round.Players = {{.Id = 1, .Handicap = 18, .Scores = "5"}, {.Id = 2, .Scores = "4"}, {.Id = 3, .Scores = "5"},
        {.Id = 4, .Scores = "5"}};
    round.Teams = {{.Id = 100, .Players = {1, 2}}, {.Id = 101, .Players = {3, 4}}};
    CHECK(GetMatch(round).Holes[0].leftPlayerScore == 4);
}

TEST_CASE("Teams with one ball meet in the order of the event")
{
    for (int const format : {25, 27, 28}) {
        CAPTURE(format);
        TestRound round;
        round.Format = format;
        round.Players = {{.Id = 1}, {.Id = 2}, {.Id = 3, .Handicap = 20}, {.Id = 4, .Handicap = 20}};
        // Listed with 101 before 100, so the side on the left follows this order and not the ids.
        // Both sides took 5, and the higher handicaps decide.
        round.Teams = {{.Id = 101, .Players = {3, 4}, .Scores = "5"}, {.Id = 100, .Players = {1, 2}, .Scores = "5"}};
        MatchAnswer const match = GetMatch(round);
        CHECK(match.leftPlayerId == 101);
        CHECK(match.winner == GE_WINNER_LEFT);
        CHECK(GetBoard().Cards.size() == 2);
    }
}
