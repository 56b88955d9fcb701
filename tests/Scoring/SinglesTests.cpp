// Formats in which everybody plays for themselves.
#include <doctest/doctest.h>

#include "Scoring/Answer.h"
#include "Scoring/TestRound.h"

using namespace Lark::Scoring;

static std::string const Pars = "4 5 3 4 4 3 4 5 4 4 3 5 4 4 3 4 5 4";

TEST_CASE("Stroke play counts every stroke, less those received")
{
    TestRound round;
    round.Players = {
        {.Id = 1, .Handicap = 14, .Scores = "5 6 3 5 4 4 5 5 5 5 2 6 5 4 3 6 . ."},
        {.Id = 2, .Handicap = 0, .Scores = Pars},
    };
    // The side game counts the same strokes without handicap, so one load gives a net and a gross
    // board of the same round.
    round.SideParams = {{"HCP", "1"}};
    round.SideFormat = 2;
    round.Load();

    CardAnswer const net = GetBoard().GetCard(1);
    CHECK(net.hcp == doctest::Approx(-14));
    CHECK(net.phcp == -14);
    CHECK(net.hasNetScores);
    CHECK(net.individual);
    CHECK(net.outPar == 36);
    CHECK(net.outScore == 42);
    CHECK(net.outNetScore == 35); // Seven strokes on the front nine.
    CHECK(net.inScore == 31);
    // 73 strokes less the 12 received on the sixteen holes played. Par for these is 63, hence -2
    // here and +10 on the gross board.
    CHECK(net.Score == "61");
    CHECK(net.ToPar == "-2");
    CHECK(net.Thru == "16");
    CHECK(net.Holes[1].score == 6);
    CHECK(net.Holes[1].netScore == 5);
    // Against par before the handicap: 6 on a par 5, though the net score is 5.
    CHECK(net.Holes[1].toPar == 1);
    CHECK(net.Holes[1].handicap == 3);
    CHECK(net.Holes[16].score == GE_HOLE_NOT_PLAYED);
    CHECK(ge_plugin_get_topar(1) == -2);
    CHECK(GetResult(1, 2) == "5");
    CHECK(GetResult(1, 17) == "none");

    CardAnswer const gross = GetBoard(false).GetCard(1);
    CHECK_FALSE(gross.hasNetScores);
    CHECK(gross.Score == "73");
    CHECK(gross.ToPar == "+10");
    CHECK(gross.Holes[1].netScore == 1); // Without net scores this row is against par.
    CHECK(GetResult(1, 2, false) == "+1");
    CHECK(GetBoard(false).GetCard(2).ToPar == "E");
    CHECK(GetBoard(false).GetCard(2).Thru == "F");
}

TEST_CASE("A ball picked up has no result in stroke play and no points in Stableford")
{
    TestRound round;
    round.Players = {
        {.Id = 1, .Handicap = 0, .Scores = "4 x 3"}, {.Id = 2, .Handicap = 0, .Scores = "9 9 9"}, {.Id = 3}};
    round.SideFormat = 3;
    round.Load();

    BoardAnswer const strokes = GetBoard();
    CHECK(strokes.Cards[0].playerId == 2); // Any result is better than none.
    // Somebody who has not started stands below any result but above a card that has none.
    CHECK(strokes.Cards[1].playerId == 3);
    CHECK(strokes.Cards[1].Position == " "); // Not started.
    CHECK(ge_plugin_get_topar(3) == 0);
    CardAnswer const& card = strokes.Cards[2];
    CHECK(card.Position == "-");
    CHECK(card.Score == "-");
    CHECK(card.ToPar == "-");
    CHECK(card.Holes[1].score == GE_HOLE_NO_RESULT);
    CHECK_FALSE(card.hasValidResultOut);
    CHECK(card.hasValidResultIn);
    CHECK(ge_plugin_get_topar(1) == GE_NO_TOPAR);
    CHECK(GetResult(1, 2) == "-");

    CardAnswer const points = GetBoard(false).GetCard(1);
    CHECK(points.Score == "4");
    // Four points where three net pars would give six. Missing points count as plus, so that lower
    // is better, as in stroke play.
    CHECK(points.ToPar == "+2");
    CHECK(points.Position == "1.");
    CHECK(points.hasValidResultOut);
    CHECK(points.Holes[1].netScore == 0);
}

TEST_CASE("Stableford gives two points for a net par, one more or less for each stroke")
{
    TestRound round;
    round.Format = 3;
    round.Players = {{.Id = 1, .Handicap = 14, .Scores = "5 6 3 5 4 4 5 5 5 5 2 6 5 4 3 6 . ."}};
    round.Load();
    CardAnswer const card = GetBoard().Cards[0];
    // Fourteen strokes go to index 1 to 14. Hole 2 has index 3, so its 6 is net 5, a par, for two
    // points. Hole 6 has index 15 and gets none: 4 on a par 3 is one point.
    int const expected[]{2, 2, 2, 2, 3, 1, 2, 3, 2, 2, 3, 2, 2, 3, 2, 1};
    for (size_t hole = 0; hole < 16; ++hole)
        CHECK(card.Holes[hole].netScore == expected[hole]);
    CHECK(card.pointsInsteadOfNet);
    CHECK(card.outNetScore == 19);
    CHECK(card.inNetScore == 15);
    CHECK(card.Score == "34");
    // 34 points against the 32 for sixteen net pars.
    CHECK(card.ToPar == "-2");
    CHECK(GetResult(1, 5) == "3");
}

TEST_CASE("The tables of Stableford")
{
    struct {
        std::string Type;
        int Points[7]; // For one, two, three ... seven strokes on a par 4.
        std::string ToPar;
    } const cases[]{
        {"2", {5, 4, 3, 2, 1, 0, 0}, "-1"},
        {"1", {8, 5, 2, 0, -1, -3, -3}, "-8"},
        {"3", {16, 8, 4, 2, 1, 0, 0}, "-17"},
        {"4", {8, 5, 3, 1, 0, -1, -1}, "-8"},
    };
    for (auto const& test : cases) {
        CAPTURE(test.Type);
        TestRound round;
        round.Format = 3;
        round.Params = {{"STABLEFORDTYPE", test.Type}};
        // Holes 1, 4, 5, 7, 9, 10 and 13 are par 4.
        round.Players = {{.Id = 1, .Scores = "1 . . 2 3 . 4 . 5 6 . . 7"}};
        round.Load();
        CardAnswer const card = GetBoard().Cards[0];
        int const holes[]{1, 4, 5, 7, 9, 10, 13};
        for (int i = 0; i < 7; ++i)
            CHECK(card.Holes[size_t(holes[i] - 1)].netScore == test.Points[i]);
        // Points for seven net pars less the points made: 7 x 2 - 15 = -1 for type 2, 7 x 0 - 8 =
        // -8 for type 1, 7 x 2 - 31 = -17 for type 3 and 7 x 1 - 15 = -8 for type 4.
        CHECK(card.ToPar == test.ToPar);
    }
}

TEST_CASE("A life turns a hole above net par into net par")
{
    TestRound round;
    round.Format = 6;
    // A round of eighteen takes the first number; the 9 would show in rudevMax if the wrong one
    // were read.
    round.Params = {{"rudevLivesFor18", "2"}, {"rudevLivesFor9", "9"}};
    // An e asks for a life. Five holes ask and two get one, in the order of play.
    round.Players = {{.Id = 1, .Handicap = 1, .Scores = "8e xe 3 6e 4 3 4e 5 4 4 3 5 4 4 3 4 5 7e"}};
    round.Load();
    CardAnswer const card = GetBoard().Cards[0];
    CHECK(card.rudevMax == 2);
    CHECK(card.rudevsUsed == 2);
    CHECK(card.Holes[0].isRudevUsed);
    CHECK(card.Holes[0].score == 8);
    CHECK(card.Holes[0].netScore == 4);
    // The ball was picked up, yet the life makes it a net par on this par 5.
    CHECK(card.Holes[1].netScore == 5);
    CHECK_FALSE(card.Holes[3].isRudevUsed); // Both are spent.
    CHECK_FALSE(card.Holes[17].isRudevUsed);
    CHECK(card.ToPar == "+4"); // +2 on the fourth, -1 on the seventh with its stroke, +3 on the last.
    CHECK(card.Score == "76");

    SUBCASE("Not on the last hole that the group plays")
    {
        // Starting on hole 2, the group plays hole 1 last. No life is spent there, so the two go
        // to holes 2 and 4, and hole 4 now gets the one it missed before.
        round.StartHoles = {{1, 2}};
        round.Load();
        CardAnswer const shotgun = GetBoard().Cards[0];
        CHECK_FALSE(shotgun.Holes[0].isRudevUsed);
        CHECK(shotgun.Holes[1].isRudevUsed);
        CHECK(shotgun.Holes[3].isRudevUsed);
    }
}

TEST_CASE("The hole after a net birdie counts double")
{
    TestRound round;
    round.Format = 9;
    round.Players = {{.Id = 1, .Scores = "3 4 3 5"}};
    round.Load();
    CardAnswer const card = GetBoard().Cards[0];
    CHECK(card.Holes[0].netScore == 3);
    CHECK(card.Holes[1].netScore == 6); // A birdie, doubled.
    CHECK(card.Holes[2].netScore == 4); // A par, doubled.
    CHECK(card.Holes[3].netScore == 1);
    CHECK(card.Score == "14");
    CHECK(ge_plugin_get_duplicate_multiplier(1, 1) == 1);
    CHECK(ge_plugin_get_duplicate_multiplier(1, 3) == 2);
    // Hole 3 made four points, but as a doubled par. The birdie is what counts and not the points,
    // so hole 4 is single again.
    CHECK(ge_plugin_get_duplicate_multiplier(1, 4) == 1);
    CHECK(ge_plugin_get_duplicate_multiplier(1, 5) == 1);
}
