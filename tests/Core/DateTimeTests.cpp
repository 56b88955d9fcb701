/*
 * Checks dates with offsets, Unix times and time spans, largely through their texts. A text shows
 * the offset as well as the clock time, whereas comparing two dates looks at the instant alone.
 * Many cases sit on a border: leap days, year ends, times before 1970 and values beyond the
 * supported range.
 */
#include "Core/DateTime.h"

#include <doctest/doctest.h>

using namespace Lark;

TEST_CASE("Dates are read and written as ISO 8601 with their offset")
{
    struct Case {
        char const* Text;
        char const* Written; // None: it is no date.
    };
    // A missing offset is read as UTC and a missing time as midnight. Seven decimals are kept:
    // .123456789 becomes .1234567, the rest is cut.
    Case const cases[] = {
        {"2026-05-01T14:37:52.25+02:00", "2026-05-01T14:37:52.25+02:00"},
        {"2026-05-01T14:37:52.123456789Z", "2026-05-01T14:37:52.1234567+00:00"},
        {"2026-05-01T14:37-0330", "2026-05-01T14:37:00-03:30"},
        {"2026-05-01 14:37:52", "2026-05-01T14:37:52+00:00"},
        {"2024-02-29", "2024-02-29T00:00:00+00:00"},
        {"9999-12-31T23:59:59.9999999+00:00", "9999-12-31T23:59:59.9999999+00:00"},
        {"0001-01-01T00:00:00", "0001-01-01T00:00:00+00:00"},
        {"2023-02-29", nullptr},
        {"2026-13-01", nullptr},
        {"2026-05-01T24:00:00Z", nullptr},
        {"2026-05-01T14:37:52Zulu", nullptr},
        {"2026-05-01T", nullptr},
        {"", nullptr},
    };
    for (auto const& [text, written] : cases) {
        CAPTURE(text);
        auto const time = DateTime::Parse(text);
        // REQUIRE ends the test on a mismatch, so an empty result is never dereferenced below.
        REQUIRE(time.has_value() == (written != nullptr));
        if (written)
            CHECK(time->ToText() == written);
    }
}

TEST_CASE("Instants compare whatever their offsets, the calendar shows the local day")
{
    DateTime const evening(2026, 12, 31, 23, 30, 0, TimeSpan(-5, 0, 0));

    // 23:30 at -05:00 is 04:30 UTC on the next day, already in the next year.
    CHECK(evening == DateTime(2027, 1, 1, 4, 30));
    CHECK(evening < DateTime(2026, 12, 31, 23, 30, 0, TimeSpan(-6, 0, 0)));
    CHECK(evening.Year() == 2026);
    CHECK(evening.ToUtc().Year() == 2027);
    CHECK(evening.DayOfWeek() == DayOfWeek::Thursday);
    CHECK(evening.DayOfYear() == 365);
    CHECK(evening.Date().ToText() == "2026-12-31T00:00:00-05:00");
    // February 2027 has no day 31, so its last day is taken.
    CHECK(evening.AddMonths(2).ToText() == "2027-02-28T23:30:00-05:00");
    // Three years back is 2023-12-31; 31 days of January and 29 of February make the 60.
    CHECK(evening.AddYears(-3).AddDays(60).ToText() == "2024-02-29T23:30:00-05:00");
    // WithOffset keeps the clock time and so moves the instant, whereas ToUtc keeps the instant.
    CHECK(evening.WithOffset({}).ToText() == "2026-12-31T23:30:00+00:00");
}

TEST_CASE("Unix times go both ways, out of range ends at the first and last date")
{
    CHECK(DateTime::FromUnixSeconds(1767225600.5).ToText() == "2026-01-01T00:00:00.5+00:00");
    CHECK(DateTime(1969, 12, 31, 23, 59, 59).UnixSeconds() == -1);
    // One millisecond before 1970 must not be rounded to 0 on the way.
    CHECK(DateTime::FromUnixMilliseconds(-1).UnixMilliseconds() == -1);
    CHECK(DateTime::FromUnixSeconds(1e30).Year() == 9999);
    CHECK(DateTime::FromUnixMilliseconds(INT64_MIN).IsDefault());
    CHECK((DateTime() - TimeSpan::FromDays(1e9)).IsDefault());
}

TEST_CASE("Spans are read, written and taken apart")
{
    for (char const* const text : {"00:00:00", "-00:00:01.5", "1.02:03:04.0000001", "23:59:59"})
        CHECK(TimeSpan::Parse(text)->ToText() == text);
    // Hours end at 23, since days have a place of their own before a point, as in 1.02:03:04.
    for (char const* const text : {"", "24:00:00", "1:2", "00:60:00", "x", "1.2.3"})
        CHECK_FALSE(TimeSpan::Parse(text).has_value());

    auto const span = TimeSpan::FromMinutes(-90);
    // Both parts carry the sign: -90 minutes are -1 hour and -30 minutes.
    CHECK(span.Hours() == -1);
    CHECK(span.Minutes() == -30);
    CHECK(span.TotalHours() == -1.5);
}
