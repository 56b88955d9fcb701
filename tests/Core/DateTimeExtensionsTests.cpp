/*
 * Checks the helpers for server times, timestamps and periods, mostly at their edges: times before
 * 1970, missing ends and ends in the wrong order.
 */
#include <doctest/doctest.h>

#include "Core/DateTimeExtensions.h"

using namespace Lark;
using namespace Lark::DateTimeExtensions;

TEST_CASE("Start times go to the server as full minutes in UTC")
{
    auto const time = DateTime(2024, 5, 1, 14, 37, 52, TimeSpan(2, 0, 0)).AddMilliseconds(250);
    // 14:37:52.25 at +02:00 is 12:37:52.25 in UTC; the seconds are cut, not rounded up to 12:38.
    // Texts are compared because they show the offset too.
    CHECK(NormalizeForBackend(time).ToText() == DateTime(2024, 5, 1, 12, 37).ToText());
}

TEST_CASE("Timestamps are whole seconds and end at the range of their type")
{
    CHECK(ToIntTimestamp(DateTime(1970, 1, 1, 2, 0, 0, TimeSpan(1, 0, 0))) == 3600);
    // Half a second before 1970 is cut towards zero, not down to -1.
    CHECK(ToIntTimestamp(DateTime(1969, 12, 31, 23, 59, 59).AddMilliseconds(500)) == 0);
    CHECK(ToIntTimestamp(DateTime(2100, 1, 1)) == INT32_MAX);
    CHECK(ToIntTimestamp(DateTime()) == INT32_MIN);
}

TEST_CASE("A period may be open at both ends")
{
    DateTime const start(2024, 5, 1);
    DateTime const end(2024, 5, 5);
    DateTime const time(2024, 5, 2);

    CHECK(IsBetween(time, {}, {}));
    CHECK(IsBetween(time, start, end));
    // Both ends are outside the period.
    CHECK_FALSE(IsBetween(start, start, {}));
    CHECK_FALSE(IsBetween(end, {}, end));

    // One day of four has passed.
    CHECK(GetProgress(time, start, end) == 0.25f);
    CHECK(GetProgress(start, time, end) == 0);
    // The period ends before it starts, and the time is past the end but before the start: the end
    // decides.
    CHECK(GetProgress(time, end, start) == 1);
    CHECK(GetProgress(time, start, {}) == 1);
    // An empty period counts as finished, with no division by its zero length.
    CHECK(GetProgress(time, time, time) == 1);

    CHECK(GetDuration(start, end) == TimeSpan::FromDays(4));
    CHECK(GetDuration(end, start) == TimeSpan());
    CHECK(GetDuration(start, {}) == std::nullopt);
}
