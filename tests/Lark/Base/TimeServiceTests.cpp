#include "Lark/Base/TimeService.h"

#include <doctest/doctest.h>

using namespace Lark;

TEST_CASE("One part of a date changes and the others stay")
{
    using namespace DateTimeOffsetUtils;
    TimeSpan const summer(2, 0, 0);
    DateTime const tee(2026, 5, 5, 14, 30, 20, summer);
    CHECK(ChangeTime(tee, TimeSpan(9, 5, 7)).ToText() == DateTime(2026, 5, 5, 9, 5, 0, summer).ToText());
    CHECK(ChangeDate(tee, DateTime(2026, 6, 7, 1)).ToText() == DateTime(2026, 6, 7, 14, 30, 0, summer).ToText());
    CHECK(RoundToNextOnTheHour(DateTime(2026, 5, 5, 10, 15, 30)) == DateTime(2026, 5, 5, 11));
    CHECK(RoundToNextOnTheHour(DateTime(2026, 5, 5, 10, 0, 30)) == DateTime(2026, 5, 5, 10));
    CHECK(RoundToNextOnTheHour(DateTime(2026, 5, 5, 23, 45)) == DateTime(2026, 5, 6));
}
