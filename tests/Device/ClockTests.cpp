#include <doctest/doctest.h>

#include <cstdlib>
#include <utility>

#include "Device/Clock.h"

using namespace Lark;

TEST_CASE("The clock follows a golfer into another time zone")
{
    auto const clock = Device::Clock::Create();
    for (auto const& [zone, hours] : {std::pair{"Asia/Tokyo", 9}, std::pair{"America/Phoenix", -7}}) {
        setenv("TZ", zone, /*overwrite=*/1);
        CHECK(clock->TimeZone() == zone);
        CHECK(clock->LocalNow().Offset() == TimeSpan::FromHours(hours));
    }
    unsetenv("TZ");
}
