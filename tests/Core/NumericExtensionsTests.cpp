/*
 * Checks how counts are shortened for display and how ordinals get their endings.
 */
#include <doctest/doctest.h>

#include "Core/NumericExtensions.h"

using namespace Lark::NumericExtensions;

TEST_CASE("Large counts are cut to one decimal of thousands or millions")
{
    CHECK(FormatNumber(9999) == "9999");
    // 10.099 thousands are cut to 10.0, and a decimal of 0 isn't shown.
    CHECK(FormatNumber(10'099) == "10K");
    CHECK(FormatNumber(12'345) == "12.3K");
    // Rounding would give 1000K here.
    CHECK(FormatNumber(999'999) == "999.9K");
    CHECK(FormatNumber(1'000'000) == "1M");
    CHECK(FormatNumber(1'299'999) == "1.2M");
    CHECK(FormatNumber(-50'000) == "-50000");
}

TEST_CASE("Ordinals end as they are spoken")
{
    CHECK(ToOrdinalString(0) == "0");
    CHECK(ToOrdinalString(1) == "1st");
    // 11 and 112 take "th" in spite of their last digit, so the last two digits decide.
    CHECK(ToOrdinalString(11) == "11th");
    CHECK(ToOrdinalString(22) == "22nd");
    CHECK(ToOrdinalString(103) == "103rd");
    CHECK(ToOrdinalString(112) == "112th");
    CHECK(ToOrdinalString(124) == "124th");
}
