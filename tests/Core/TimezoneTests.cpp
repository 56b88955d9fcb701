/*
 * Converts instants to the clock of a zone and back, around the changes to and from summer time.
 * One table serves both directions: ToZone must give the text shown, and WithZone must lead from
 * that reading back to the instant.
 */
#include "Core/Timezone.h"

#include <doctest/doctest.h>

using namespace Lark;
using namespace Lark::TimezoneUtils;

TEST_CASE("An instant and the reading of a zone's clock lead to each other, on the days when clocks change too")
{
    struct Case {
        char const* Name;
        // Written as hours and minutes, so 530 is 5:30. It counts only when the name is unknown:
        // Stockholm shows +02:00 in July despite its 100, and a blank name means UTC.
        int Offset; // Of the zone's record.
        DateTime Instant;
        char const* Shown;
    };
    for (Case const& test : {
             Case{"Europe/Stockholm", 100, {2026, 7, 1}, "2026-07-01T02:00:00+02:00"},
             Case{"Romance Standard Time", 0, {2026, 7, 1}, "2026-07-01T02:00:00+02:00"},
             // The clock goes from 01:59 to 03:00.
             Case{"Europe/Stockholm", 100, {2027, 3, 27, 23}, "2027-03-28T00:00:00+01:00"},
             Case{"Europe/Stockholm", 100, {2027, 3, 28, 1}, "2027-03-28T03:00:00+02:00"},
             Case{"Europe/Stockholm", 100, {2027, 3, 28, 7, 5}, "2027-03-28T09:05:00+02:00"},
             // And here from 02:59 to 02:00.
             Case{"Europe/Stockholm", 100, {2027, 10, 30, 22}, "2027-10-31T00:00:00+02:00"},
             Case{"Europe/Stockholm", 100, {2027, 10, 31, 8, 5}, "2027-10-31T09:05:00+01:00"},
             Case{"Australia/Melbourne", 1000, {2026, 12, 31, 21}, "2027-01-01T08:00:00+11:00"},
             Case{"America/Los_Angeles", -800, {2027, 1, 1, 0, 15}, "2026-12-31T16:15:00-08:00"},
             Case{"America/Los_Angeles", -800, {2027, 3, 14, 10}, "2027-03-14T03:00:00-07:00"},
             Case{"Somewhere/Else", 530, {2026, 7, 1}, "2026-07-01T05:30:00+05:30"},
             Case{"Somewhere/Else", -530, {2026, 7, 1}, "2026-06-30T18:30:00-05:30"},
             Case{" ", 530, {2026, 7, 1}, "2026-07-01T00:00:00+00:00"},
         }) {
        CAPTURE(test.Name);
        Timezone const zone{test.Name, test.Offset};
        CHECK(ToZone(test.Instant, zone).ToText() == test.Shown);
        // The parsed text gets a wrong offset of 7 hours, so WithZone has to go by the clock
        // reading and find the offset itself.
        CHECK(WithZone(DateTime::Parse(test.Shown)->WithOffset(TimeSpan(7, 0, 0)), zone) == test.Instant);
    }

    Timezone const stockholm{"Europe/Stockholm", 100};
    // 02:30 is skipped that night, so the reading moves on by the missing hour.
    CHECK(WithZone({2027, 3, 28, 2, 30}, stockholm).ToText() == "2027-03-28T03:30:00+02:00");
    // A default date means no date and is passed through without an offset.
    CHECK(ToZone({}, stockholm).IsDefault());
    CHECK(WithZone({}, stockholm).IsDefault());
}
