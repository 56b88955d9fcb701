/*
 * Changes TZ under one living clock, which must report each new offset.
 */
#include <doctest/doctest.h>

#include <cstdlib>
#include <utility>

#include "Device/Clock.h"

using namespace Lark;

TEST_CASE("The clock follows a golfer into another time zone")
{
    auto const clock = Device::Clock::Create();
    // POSIX zones count west of Greenwich as positive: JST-9 is nine hours ahead, XYZ+3 three
    // behind.
    for (auto const& [zone, hours] : {std::pair{"Asia/Tokyo", 9}, std::pair{"America/Phoenix", -7},
             std::pair{":Asia/Tokyo", 9}, std::pair{"JST-9", 9}, std::pair{"XYZ+3", -3}}) {
        CAPTURE(zone);
        setenv("TZ", zone, /*overwrite=*/1);
        CHECK(clock->LocalNow().Offset() == TimeSpan::FromHours(hours));
    }
    unsetenv("TZ");
}
