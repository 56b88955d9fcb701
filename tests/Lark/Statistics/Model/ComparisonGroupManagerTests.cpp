/*
 * Checks the norms that belong to a golf handicap, from single figures up to the chain of groups.
 * Handicaps go in as numbers below zero for plus players and up to 54. The last test compares a
 * value with a norm after both are rounded as on the screen.
 */
#include "Lark/Statistics/Model/ComparisonGroupManager.h"

#include <doctest/doctest.h>

using namespace Lark::Statistics;
using namespace ComparisonGroupManager;

TEST_CASE("The norms of a handicap stay within their limits")
{
    struct Case {
        ComparisonStat Norm;
        double Min, Max, Average;
    };
    auto const eighteen = GetExactByHcp(18);
    // The first row names its type, and the braces after it take that type over. The last three
    // rows lie near the ends of the scale, where a lower limit stops at 0.
    for (auto const& [norm, min, max, average] :
        {Case{eighteen.StrokesPerRound, 83.1, 104.7, 93.9}, {eighteen.FairwayHitRate, 0.26, 0.7034, 0.472},
            {eighteen.GIRRate, 0.0652, 0.4655, 0.2082}, {eighteen.PuttsPerRound, 29.4, 41, 35.2},
            {eighteen.UpDowns, 0.114, 0.266, 0.19}, {eighteen.Penalties, 0.4, 5.7, 2.94},
            {GetGHR(-12), 0.4994, 0.9, 0.8}, {GetUpDowns(54), 0, 0.1, 0.05}, {GetPenalties(0), 0, 3, 1.5}}) {
        CAPTURE(average);
        // The tolerance grows with the value: about 0.0095 at 93.9, but 0.0001 at a limit of 0.
        CHECK(norm.Min == doctest::Approx(min).epsilon(1e-4));
        CHECK(norm.Max == doctest::Approx(max).epsilon(1e-4));
        CHECK(norm.Average == doctest::Approx(average).epsilon(1e-4));
    }
}

TEST_CASE("Every handicap has a group, and each group scores worse than the one before")
{
    REQUIRE(Groups().size() > 1);
    // Counting in whole tenths keeps rounding errors from adding up on the way from -10.0 to 54.0.
    for (int tenths = -100; tenths <= 540; ++tenths)
        CHECK(GetGroupByHcp(float(tenths) / 10).IsMatch(float(tenths) / 10));
    for (int order = 2; order <= int(Groups().size()); ++order)
        CHECK(!GetGroupByOrder(order - 1).StrokesPerRound.IsInputBetterThanTarget(
            GetGroupByOrder(order).StrokesPerRound.Average));
    CHECK(GetGroupByHcp(-3).ToString() == "plus - 4.4");
    CHECK(GetGroupByHcp(14.2f).ToString() == "11.5 - 18.4");
    CHECK(GetGroupByHcp(54).ToString() == "36.1 ->");
}

TEST_CASE("A value that is shown like the norm meets it")
{
    ComparisonStat const rate{.IsRate = true, .Average = 0.125f};
    // As "P0" the norm of 0.125 reads 13%, so 0.13 meets it, while 0.124 reads 12%.
    CHECK(rate.IsInputBetterThanRoundedTarget(0.13f, "P0"));
    CHECK(!rate.IsInputBetterThanRoundedTarget(0.124f, "P0"));
    ComparisonStat const strokes{.IsSmallBetter = true, .Average = 93.9f};
    // Fewer strokes are better, and 93.94 is more than 93.9, but with one decimal both read 93.9.
    CHECK(strokes.IsInputBetterThanRoundedTarget(93.94f, "N1"));
    CHECK(!strokes.IsInputBetterThanRoundedTarget(93.94f, ""));
}
