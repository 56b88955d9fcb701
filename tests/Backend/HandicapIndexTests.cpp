#include "Backend/Handicaps/HandicapIndex.h"

#include <algorithm>

#include <doctest/doctest.h>

using namespace Lark::Backend;

namespace {

// Par 4 everywhere, and the first hole is the hardest.
PlayedRound Play(int holes, int strokes, double rating, int slope)
{
    PlayedRound round{.HoleCount = holes, .CourseRating = rating, .Slope = slope};
    for (int hole = 1; hole <= holes; ++hole)
        round.Holes.push_back({.Number = hole, .Par = 4, .StrokeIndex = hole, .Strokes = strokes});
    return round;
}

}

TEST_CASE("The index comes from the best 8 of the last 20, and from fewer of a short record")
{
    std::vector<double> differentials;
    for (int i = 0; i < 20; ++i)
        differentials.push_back(30 - i);
    differentials.push_back(0); // Too old.
    CHECK(CalculateIndex(differentials) == 14.5);
    CHECK(FindCounted(differentials)[19]);
    CHECK_FALSE(FindCounted(differentials)[20]);

    CHECK_FALSE(CalculateIndex({10, 12}));
    CHECK(CalculateIndex({15.3, 15.2, 16.6}) == 13.2);
    CHECK(CalculateIndex({20, 18, 25, 26, 27, 28}) == 18);
    CHECK(CalculateIndex({70, 80, 90}) == 54);
    std::vector<double> average{13.0, 10.4, 14.2, 13.9, 14.2, 14.8, 12.3, 13.2}; // Of these: 13.25.
    average.resize(20, 30);
    CHECK(CalculateIndex(average) == 13.3);
}

TEST_CASE("No hole counts more than a net double bogey")
{
    PlayedRound round = Play(18, 5, 71, 125);
    round.Holes[0].Strokes = 11; // With a stroke: 7.
    round.Holes[17].Strokes = 0; // Picked up, without a stroke: 6.
    Assessment const result = Assess(round, 72, 10);
    CHECK(result.CourseHandicap == 10);
    CHECK(result.AdjustedScore == 93);
    CHECK(result.Differential == 19.9);
    CHECK(result.Points[9] == 2);
    CHECK(result.Points[10] == 1);

    round.Holes[17].Strokes = NotEntered; // Not played: a net par.
    CHECK(Assess(round, 72, 10).AdjustedScore == 91);

    Assessment const plus = Assess(Play(18, 4, 72, 113), 72, -2);
    CHECK(plus.Points[15] == 2);
    CHECK(plus.Points[16] == 1);
    CHECK(Assess(Play(9, 5, 72, 113), 72, 10).Differential == 15.4); // 9, and 6.4 for the other nine.
}

TEST_CASE("The federation reckons nine holes with the course handicap of the card")
{
    // Half of the index, to a tenth, and half of what the course is rated above its par, whatever the par of the nine.
    CHECK(Assess(Play(9, 5, 70.5, 120), /*parOfCourse=*/71, 15).CourseHandicap == 8); // 7.96 - 0.25
    CHECK(Assess(Play(9, 5, 72, 113), /*parOfCourse=*/72, 12.9).CourseHandicap == 7); // 6.5
    for (double const rating : {36.5, 73.0}) { // A course of nine holes, rated for these or as if played twice.
        Assessment const result = Assess(Play(9, 5, rating, 113), /*parOfCourse=*/36, 18);
        CHECK(result.CourseHandicap == 10);
        CHECK(result.Differential == 19.1); // 8.5, and 10.56 for the other nine.
    }
}

TEST_CASE("A stroke index that two holes share gives each stroke once")
{
    PlayedRound round = Play(18, 5, 72, 113);
    for (PlayedHole& hole : round.Holes)
        hole.StrokeIndex = (hole.Number + 1) / 2;
    auto const points = Assess(round, 72, 9).Points;
    CHECK(std::ranges::count(points, 2) == 9);
    CHECK(std::ranges::count(points, 1) == 9);
}
