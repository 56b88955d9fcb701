/*
 * Checks the helpers that change one part of a date or round it, and the choice between the
 * phone's clock and the server's time.
 */
#include "Lark/Base/TimeService.h"

#include "Device/Clock.h"
#include "Lark/Base/ServerTime.h"

#include <doctest/doctest.h>

using namespace Lark;

TEST_CASE("One part of a date changes and the others stay")
{
    using namespace DateTimeOffsetUtils;
    TimeSpan const summer(2, 0, 0);
    DateTime const tee(2026, 5, 5, 14, 30, 20, summer);
    // The seconds are dropped, here the 7 given and below the 20 of the tee time.
    CHECK(ChangeTime(tee, TimeSpan(9, 5, 7)).ToText() == DateTime(2026, 5, 5, 9, 5, 0, summer).ToText());
    CHECK(ChangeDate(tee, DateTime(2026, 6, 7, 1)).ToText() == DateTime(2026, 6, 7, 14, 30, 0, summer).ToText());
    CHECK(RoundToNextOnTheHour(DateTime(2026, 5, 5, 10, 15, 30)) == DateTime(2026, 5, 5, 11));
    // Half a minute past the hour doesn't count: 10:00:30 stays at 10:00, while 10:15:30 goes on
    // to 11:00.
    CHECK(RoundToNextOnTheHour(DateTime(2026, 5, 5, 10, 0, 30)) == DateTime(2026, 5, 5, 10));
    CHECK(RoundToNextOnTheHour(DateTime(2026, 5, 5, 23, 45)) == DateTime(2026, 5, 6));
}

TEST_CASE("On a phone whose clock is wrong, today is the server's day as soon as that is known")
{
    Device::StandIn<Device::SimulatedClock> clock;
    clock->Now = DateTime(1972, 3, 27);
    // The server's time is static, so it is cleared before and after, or tests would depend on
    // their order.
    ServerTime::Clear();
    CHECK(TimezoneUtils::GetCurrentTimeInZone({}) == DateTime(1972, 3, 27));
    DateTime const noon(2026, 12, 27, 12);
    // Takes seconds, hence the division.
    ServerTime::DetermineTime(noon.UnixMilliseconds() / 1000);
    CHECK(TimezoneUtils::GetCurrentTimeInZone({}) == noon);
    ServerTime::Clear();
}
