/*
 * Compares the scaling, averaging and percentage helpers with values worked out by hand, above all
 * at the ends of a range.
 */
#include <doctest/doctest.h>

#include "Core/MathUtils.h"

using namespace Lark::MathUtils;

TEST_CASE("A value is placed between two ends")
{
    // Scale goes past the end, Scale01 stops at it. An empty range gives 0 instead of a division
    // by zero.
    CHECK(Scale(15, 0, 10) == 1.5f);
    CHECK(Scale01(15, 0, 10) == 1);
    CHECK(Scale01(-1, 0, 10) == 0);
    CHECK(Scale01(5, 5, 5) == 0);
    CHECK(Approximately(1.f, 1.000001f));
    CHECK_FALSE(Approximately(1.0, 1.0001));
}

TEST_CASE("The average is the middle of the bar")
{
    CHECK(ScaleByAverage(0, 10, 5, 5) == 0.5f);
    // 2.5 is half of the average, so it lands halfway to the middle.
    CHECK(ScaleByAverage(0, 10, 5, 2.5f) == 0.25f);
    CHECK(ScaleByAverage(0, 10, 5, 20) == 1);
    CHECK(ScaleByAverage(0, 10, 5, {}) == 0.5f);
    CHECK(ScaleByAverage(0, 5, 5, 6) == 1);
}

TEST_CASE("Small percentages get more decimals")
{
    CHECK(ToSmallPercentage(0.000001f) == "0");
    CHECK(ToSmallPercentage(0.05f) == "0.05");
    CHECK(ToSmallPercentage(0.5f) == "0.5");
    CHECK(ToSmallPercentage(12.6f) == "13");
}
