/*
 * Checks how handicaps become strokes: the formula for a course, the effect of tee, gender and
 * settings, the spread over the holes and the shares within a team. The engine's calls for playing
 * handicaps take and give ordinary ones as negative numbers, so the tests, which write them as
 * positive, turn the sign on the way in and out. Halves are rounded towards more strokes. The
 * first test needs no round; the others load one before they ask and again after a change.
 */
#include <numeric>

#include <doctest/doctest.h>

#include "Scoring/Answer.h"
#include "Scoring/TestRound.h"

using namespace Lark::Scoring;

TEST_CASE("A playing handicap is the handicap times slope / 113, plus what the course is rated above its par")
{
    struct {
        std::string Case;
        double Handicap; // Ordinary sign, as in the answer.
        int Slope;
        double Rating;
        // A par of 36 means nine holes. A handicap of 18 then makes 9 + 36.5 - 36 = 9.5, thus 10;
        // with a rating of 73 for eighteen holes, (18 + 73 - 72) / 2 is 9.5 again.
        int Par;
        // 0 is the US rule, 1 the EU one and 3 the playing handicap rule.
        int Rule;
        // 0 where no easier tee matters. Otherwise the US rule adds the difference between the
        // ratings: 10 + 74 - 71 = 13.
        double LowestRating;
        int Expected;
    } const cases[]{
        {"neutral course", 18, 113, 72, 72, 2, 0, 18},
        {"published example: 16.3 x 125 / 113 = 18.03", 16.3, 125, 72, 72, 2, 0, 18},
        {"published example: 10.3 on slope 125, 72.2 against 71 = 12.6", 10.3, 125, 72.2, 71, 2, 0, 13},
        {"a half goes up, in decimals: 10.4 + 0.1", 10.4, 113, 72.1, 72, 2, 0, 11},
        {"just below a half", 10.4, 113, 72, 72, 2, 0, 10},
        {"a float that stands for 12.7: 12.7 + 0.8", double(12.7f), 113, 72.8, 72, 2, 0, 14},
        {"a plus handicap: a half goes up to plus 1", -1.5, 113, 72, 72, 2, 0, -1},
        {"a plus handicap", -2.3, 120, 72, 72, 2, 0, -2},
        {"the highest handicap", 54, 155, 72, 72, 2, 0, 74},
        {"an easy course takes strokes away", 5, 100, 68.5, 72, 2, 0, 1},
        {"US: the rating doesn't count", 10, 113, 75, 72, 0, 0, 10},
        {"US: unless others play from an easier tee", 10, 113, 74, 72, 0, 71, 13},
        {"EU: against par", 10, 113, 74, 72, 1, 0, 12},
        {"playing handicap rule: the same at full allowance", 10, 113, 74, 72, 3, 0, 12},
        {"nine holes, rated for nine: half the handicap", 18, 113, 36.5, 36, 2, 0, 10},
        {"nine holes, rated for eighteen: half of everything", 18, 113, 73, 36, 2, 0, 10},
        {"no slope and no rating known", 18, 0, 0, 72, 2, 0, 18},
        {"missing values are marked by -1", 18, -1, -1, 72, 2, 0, 18},
    };
    for (auto const& test : cases) {
        CAPTURE(test.Case);
        CHECK(
            -ge_plugin_get_playing_hcp(test.Par, test.Rule, test.LowestRating, -test.Handicap, test.Rating, test.Slope)
            == test.Expected);
    }
}

TEST_CASE("A player's playing handicap follows the tee, the gender and the settings of the format")
{
    TestRound round;
    round.Players = {{.Id = 1, .Handicap = 20}, {.Id = 2, .Handicap = 20, .Gender = "female"}};
    round.Teeboxes = {{1, 72, 113, 76, 130}, {2, 70, 100, 72, 113}};
    round.SideFormat = 3;
    round.SideParams = {{"HCP_PERCENTAGE", "50"}};
    round.Load();
    auto const get = [](int id, double handicap, int teebox, bool isPrimary) {
        return -ge_plugin_get_playing_hcp_for_player(id, float(-handicap), teebox, isPrimary);
    };
    CHECK(get(1, 20, 1, true) == 20);
    CHECK(get(1, 20, 2, true) == 16); // 17.7 - 2
    CHECK(get(2, 20, 1, true) == 27); // 23.0 + 4
    CHECK(get(2, 20, 1, false) == 14); // 13.5 of 27.0
    // The handicap handed over counts, not the 20 that the player has in the round.
    CHECK(get(1, 10.4, 1, true) == 10);
    CHECK(get(1, 20, 99, true) == 20); // An unknown tee is the round's default one.

    // doctest runs the test from the top for each subcase, so the changes made in one don't reach
    // the next.
    SUBCASE("Without slope the handicap itself is played")
    {
        round.Params = {{"SLOPEHCP", "1"}};
        round.Load();
        CHECK(get(2, 20, 1, true) == 20);
    }
    SUBCASE("Without handicaps there are no strokes")
    {
        round.Params = {{"HCP", "1"}, {"SLOPEHCP", "1"}, {"HCP_PERCENTAGE", "0"}};
        round.Load();
        CHECK(get(1, 20, 1, true) == 0);
    }
    SUBCASE("The lowest slope played may hold for everybody")
    {
        // Player 1 moves to the tee with slope 100, which then holds for player 2 instead of 130.
        // The rating stays that of her own tee.
        round.Players[0].Teebox = 2;
        round.Params = {{"use_lowest_slope", "1"}};
        round.Load();
        CHECK(get(2, 20, 1, true) == 22); // 20 x 100 / 113 + 4
    }
    SUBCASE("The playing handicap rule adds the rating after the allowance")
    {
        round.Params = {{"HCP_PERCENTAGE", "50"}};
        round.Load();
        CHECK(get(2, 20, 1, true) == 14); // (23.01 + 4) / 2
        round.SlopeRule = "WHS_PHCP";
        round.Load();
        // The 4 strokes of the rating are no longer halved: 11.5 + 4 = 15.5, thus 16, where the
        // order above gives 13.5 and 14.
        CHECK(get(2, 20, 1, true) == 16); // 23.01 / 2 + 4
    }
}

TEST_CASE("Strokes go to the hardest holes first and add up to the playing handicap")
{
    TestRound round;
    round.Players = {{.Id = 1}};
    auto const getStrokes = [&](double handicap) {
        round.Players[0].Handicap = handicap;
        round.Load();
        std::vector<int> strokes;
        for (int hole = 1; hole <= 18; ++hole)
            strokes.push_back(ge_plugin_get_advance_for_hole(1, hole));
        return strokes;
    };
    for (int handicap = -10; handicap <= 54; ++handicap) {
        CAPTURE(handicap);
        std::vector<int> const strokes = getStrokes(handicap);
        CHECK(std::accumulate(strokes.begin(), strokes.end(), 0) == handicap);
        for (int hole = 0; hole < 18; ++hole) {
            int const index = TestStrokeIndexes[hole];
            // A plus player gives strokes back on the easiest holes: -2 takes one off at indexes
            // 17 and 18. With 20, each hole gets one stroke and indexes 1 and 2 get a second; 54
            // is three on each.
            int const expected = handicap < 0
                ? -(index > 18 + handicap)
                : (handicap >= index) + (handicap >= index + 18) + (handicap >= index + 36);
            CHECK(strokes[size_t(hole)] == expected);
        }
    }

    SUBCASE("Women have stroke indexes of their own")
    {
        round.Players[0].Gender = "female";
        CHECK(getStrokes(1)[14] == 1); // Index 18 for men.
        CHECK(GetBoard().Cards[0].Holes[14].handicap == 1);
    }
    SUBCASE("Nine holes share the strokes of nine holes")
    {
        round.Holes = 3;
        // The list still has 18 entries, with zeros for the nine holes that aren't played. The
        // four strokes fall on the hardest of the others: 12, 13, 16 and 17.
        std::vector<int> const strokes = getStrokes(7); // Half of it is 3.5, which is 4.
        CHECK(strokes == std::vector{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 1, 0, 0, 1, 1, 0});
    }
}

TEST_CASE("A team with one ball plays the recommended shares of its players' handicaps")
{
    struct {
        std::string Case;
        int Format;
        // The order doesn't matter, as the lowest handicap gets the first share. In a scramble of
        // two, 20 and 10 make 3.5 + 3 = 6.5, thus 7.
        std::vector<double> Handicaps;
        std::map<std::string, std::string> Params;
        // Rounding before the percentage would show in the case of 7.65: times 0.98 it is 7.497,
        // thus 7, but 8 x 0.98 = 7.84 would be 8.
        int Expected;
    } const cases[]{
        {"foursomes: half of the sum", 19, {8, 19}, {}, 14},
        {"greensomes: 60 % of the lower, 40 % of the higher", 17, {20, 10}, {}, 14},
        {"scramble of two: 35 and 15 %", 11, {20, 10}, {}, 7}, // 6.5
        {"scramble of three: 30, 20 and 10 %", 8, {30, 10, 20}, {}, 10},
        {"scramble of four: 25, 20, 15 and 10 %", 8, {4, 8, 16, 24}, {}, 7}, // 7.4
        {"rounded once: 7.65 x 0.98", 11, {11.1, 25.1}, {{"HCP_PERCENTAGE", "98"}}, 7}, // 7.497
        {"the format's percentage scales it", 19, {8, 20}, {{"HCP_PERCENTAGE", "50"}}, 7},
        {"shares of their own", 11, {20, 10},
            {{"use_custom_hcp_percentages", "1"}, {"custom_hcp_percentages", "50,25"}}, 10},
        {"plus handicaps come first", 17, {10, -2}, {}, 3}, // -1.2 + 4
        {"match play", 28, {8, 20}, {}, 14},
    };
    for (auto const& test : cases) {
        CAPTURE(test.Case);
        TestRound round;
        round.Format = test.Format;
        round.Params = test.Params;
        round.Teams = {{.Id = 100}};
        for (double const handicap : test.Handicaps) {
            int const id = int(round.Players.size()) + 1;
            round.Players.push_back({.Id = id, .Handicap = handicap});
            round.Teams[0].Players.push_back(id);
        }
        round.Load();
        // Asks for the team's own id with 0 as handicap and tee, so the strokes have to come from
        // the handicaps of its players.
        CHECK(-ge_plugin_get_playing_hcp_for_player(100, 0, 0, 1) == test.Expected);
    }
}
