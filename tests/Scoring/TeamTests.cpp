/*
 * Checks how a team's result comes about, either from the cards of its players or from a single
 * ball with the team's own strokes. MakeTeam gives each line of scores to a player of team 100,
 * and GetTeamCard loads the round and fetches that team's card. The expected values follow from
 * the first pars of TestPars, so a change to the course changes them as well. Where points are
 * played, two for each ball and hole are level par, and ToPar is what is missing from that.
 */
#include <doctest/doctest.h>

#include "Scoring/Answer.h"
#include "Scoring/TestRound.h"

using namespace Lark::Scoring;

// The first holes are a par 4, 5, 3, 4 and 4. Nobody has a handicap unless a test gives one.
static TestRound MakeTeam(int format, std::vector<std::string> const& scores)
{
    TestRound round;
    round.Format = format;
    round.Teams = {{.Id = 100}};
    for (std::string const& line : scores) {
        // Ids count from 1 in the order of the lines, so Players[0] has the id 1. The team's own
        // id, 100, has to stay clear of them, since scores are stored by id alone.
        int const id = int(round.Players.size()) + 1;
        round.Players.push_back({.Id = id, .Scores = line});
        round.Teams[0].Players.push_back(id);
    }
    return round;
}

static CardAnswer GetTeamCard(TestRound const& round)
{
    // Loading replaces the round that the engine held, so a test may change its round and call
    // this again.
    round.Load();
    CardAnswer const card = GetBoard().GetCard(100);
    CHECK(card.isTeam);
    CHECK_FALSE(card.individual);
    return card;
}

TEST_CASE("The results of a team's players that count")
{
    struct {
        std::string Case;
        int Format;
        std::map<std::string, std::string> Params;
        std::vector<std::string> Scores;
        std::string Score;
        std::string ToPar;
        std::string Thru;
    } const cases[]{
        {"better ball", 4, {}, {"5 5 x", "4 6 4"}, "13", "+1", "3"},
        {"better ball: one partner is enough", 4, {}, {"5", "4 5"}, "9", "E", "2"},
        {"better ball: both picked up", 4, {}, {"5 x", "4 x"}, "-", "-", "2"},
        {"better ball, points", 15, {}, {"5 5 x", "4 6 4"}, "5", "+1", "3"},
        {"best two of three", 5, {{"NUMTOSELECT", "2"}}, {"5 5", "4 5", "3 6"}, "-1", "-1", "2"},
        {"best two, the second still on its way", 5, {{"NUMTOSELECT", "2"}}, {"5 5", "4", "3"}, "-1", "-1", "1"},
        {"best two of three, points", 7, {{"NUMTOSELECT", "2"}}, {"5 x", "4 5", "3 x"}, "7", "+1", "2"},
        {"more than the team has", 5, {{"NUMTOSELECT", "4"}}, {"5", "5"}, "+2", "+2", "1"},
        {"low scratch and net", 14, {}, {"5 5", "4 7"}, "+3", "+3", "2"},
        {"par is your friend: a point for each", 21, {}, {"4 6 3", "3 5 4", "5 5 3"}, "6", "+3", "3"},
        {"college: the worst round is left out", 22, {}, {"5 5 3", "4 6 4", "4 5 9"}, "+3", "+3", "3"},
        {"college: a round without a result can't count", 22, {}, {"5 5", "4 x", "4 5"}, "+1", "+1", "2"},
        {"college: two rounds missing are too many", 22, {}, {"5 5", "x 5", "4 x"}, "-", "-", "2"},
        {"college: nobody has a result", 22, {}, {"x 5", "x 5", "4 x"}, "-", "-", "2"},
    };
    // Two examples: better ball takes 4, 5 and 4 from the first case, 13 strokes on a par of 12.
    // In best two of three with points, the first hole gives 3 + 2 and the second 2 + 0, since a
    // ball picked up counts with no points. That makes 7 of 8, or +1.
    for (auto const& test : cases) {
        CAPTURE(test.Case);
        TestRound round = MakeTeam(test.Format, test.Scores);
        round.Params = test.Params;
        CardAnswer const card = GetTeamCard(round);
        CHECK(card.Score == test.Score);
        CHECK(card.ToPar == test.ToPar);
        CHECK(card.Thru == test.Thru);
    }
}

TEST_CASE("Better ball compares net scores")
{
    TestRound round = MakeTeam(4, {"5 6 4", "4 5 4"});
    // One stroke on every hole: net 4, 5 and 3 against the partner's 4, 5 and 4, which is level
    // par with the better ball.
    round.Players[0].Handicap = 18;
    CardAnswer const card = GetTeamCard(round);
    CHECK(card.phcp == -18);
    CHECK(card.Holes[0].score == 4); // Both have a net 4: the lower gross score is shown.
    CHECK(card.Holes[2].score == 4);
    CHECK(card.Holes[2].netScore == 3);
    CHECK(card.ToPar == "E");
    CHECK(ge_plugin_get_topar(2) == 0); // A player is asked for: the answer is the team's.
}

TEST_CASE("Where balls are added up, a hole's mark is that of the net sum")
{
    for (int const format : {5, 14, 22}) {
        CAPTURE(format);
        TestRound round = MakeTeam(format, {"4", "5"});
        round.Params = {{"NUMTOSELECT", "2"}};
        // Two strokes a hole make these balls net 2 and 3 on a par 4. The score of such a hole is
        // relative to par, hence below zero, and not a number of strokes.
        round.Players[0].Handicap = 36;
        round.Players[1].Handicap = 36;
        CardAnswer const card = GetTeamCard(round);
        CHECK(card.Holes[0].score < 0);
        CHECK(card.Holes[0].toPar == card.Holes[0].score);
    }
}

TEST_CASE("Low scratch and net takes the two scores from different players")
{
    TestRound round = MakeTeam(14, {"4", "6"});
    // These replace the defaults that WriteFormat would put in, which turn handicaps on.
    round.Params = {{"HCP", "1"}, {"SLOPEHCP", "1"}, {"HCP_PERCENTAGE", "0"}}; // It is played with handicaps anyway.
    round.Players[0].Handicap = 18;
    round.Players[1].Handicap = 18;
    CHECK(GetTeamCard(round).ToPar == "+1"); // 4 gross and 6 - 1 net, not 4 gross and 4 - 1 net.
}

TEST_CASE("In an Irish rumble more and more results count")
{
    std::string const pars = "4 5 3 4 4 3 4 5 4 4 3 5 4 4 3 4 5 4";
    CardAnswer const card = GetTeamCard(MakeTeam(20, {pars, pars, pars, pars}));
    for (int hole = 1; hole <= 18; ++hole) {
        // One result counts on holes 1 to 6, two on 7 to 12, three on 13 to 17 and four on the
        // last. Everybody plays to par for two points, so hole 13 gives 6.
        int const count = hole <= 6 ? 1 : hole <= 12 ? 2 : hole <= 17 ? 3 : 4;
        CHECK(card.Holes[size_t(hole - 1)].netScore == 2 * count);
    }
    CHECK(card.ToPar == "E");
}

TEST_CASE("A team with one ball has one card, with the team's strokes")
{
    struct {
        int Format;
        std::string Score;
        std::string ToPar;
    } const cases[]{
        {8, "15", "-1"}, // 17 strokes, less one on holes 2 and 4: their indexes are 3 and 7.
        {11, "15", "-1"}, {17, "14", "-2"}, // 16 strokes: one on hole 1 too.
        {19, "13", "-3"}, // 17: one on every hole.
        {16, "10", "-2"}, {18, "11", "-3"},
        {12, "10", "-2"}, // 2, 3, 1 and 3 points. The one after the birdie counts double.
    };
    for (auto const& test : cases) {
        CAPTURE(test.Format);
        TestRound round;
        round.Format = test.Format;
        round.Players = {{.Id = 1, .Handicap = 10}, {.Id = 2, .Handicap = 24}};
        // The scores belong to the team's id, and the players have none of their own.
        round.Teams = {{.Id = 100, .Players = {1, 2}, .Scores = "4 5 4 4"}};
        CardAnswer const card = GetTeamCard(round);
        CHECK(card.Score == test.Score);
        CHECK(card.ToPar == test.ToPar);
    }
}

TEST_CASE("A team is out when all its players are")
{
    for (int const format : {4, 5, 11, 21, 22}) {
        CAPTURE(format);
        TestRound round;
        round.Format = format;
        round.Players = {{.Id = 1, .Scores = "3 4", .Status = "withdrawn"},
            {.Id = 2, .Scores = "3 4", .Status = "withdrawn"}, {.Id = 3, .Scores = "5 5"}, {.Id = 4, .Scores = "5 5"}};
        round.Teams = {{.Id = 100, .Players = {1, 2}}, {.Id = 101, .Players = {3, 4}}};
        if (format == 11) {
            // Format 11 reads the team's ball, so the players' scores alone wouldn't give it a
            // result.
            round.Teams[0].Scores = "3 4";
            round.Teams[1].Scores = "5 5";
        }
        round.Load();
        BoardAnswer board = GetBoard();
        // The team that is out has the lower scores, so only its status can put it behind.
        CHECK(board.GetCard(101).Position == "1.");
        CHECK(board.GetCard(100).Position == "WD");

        round.Players[1].Status = ""; // The partner plays on.
        round.Load();
        CHECK(GetBoard().GetCard(100).Position != "WD");
    }
}

TEST_CASE("A team keeps the holes of a player who withdraws, but not of one who is disqualified")
{
    TestRound round = MakeTeam(4, {"3 5 2", "4 5 x"});
    round.Players[0].Status = "withdrawn";
    // 3, 5 and 2 count for the withdrawn player: 10 strokes on a par of 12.
    CHECK(GetTeamCard(round).ToPar == "-2");
    round.Players[0].Status = "Disqualified";
    CHECK(GetTeamCard(round).ToPar == "-"); // Nobody else has a score on the third hole.
    round.Format = 15;
    // With points, the ball picked up costs a hole's two points and not the whole result: 2 + 2 +
    // 0 of 6.
    CHECK(GetTeamCard(round).ToPar == "+2");
}
