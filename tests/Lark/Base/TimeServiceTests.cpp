#include "Lark/Base/TimeService.h"

#include <doctest/doctest.h>

#include "Device/Clock.h"

using namespace Lark;

TEST_CASE("One part of a date changes and the others stay")
{
    using namespace DateTimeOffsetUtils;
    TimeSpan const summer(2, 0, 0);
    DateTime const tee(2026, 5, 5, 14, 30, 20, summer);
    CHECK(ChangeTime(tee, TimeSpan(9, 5, 7)).ToText() == DateTime(2026, 5, 5, 9, 5, 0, summer).ToText());
    CHECK(ChangeDate(tee, DateTime(2026, 6, 7, 1)).ToText() == DateTime(2026, 6, 7, 14, 30, 0, summer).ToText());
    CHECK(ChangeDate(tee, DateTime(2026, 6, 7), TimeSpan()) == DateTime(2026, 6, 7, 14, 30));
    CHECK(RoundToNextOnTheHour(DateTime(2026, 5, 5, 10, 15, 30)) == DateTime(2026, 5, 5, 11));
    CHECK(RoundToNextOnTheHour(DateTime(2026, 5, 5, 10, 0, 30)) == DateTime(2026, 5, 5, 10));
    CHECK(RoundToNextOnTheHour(DateTime(2026, 5, 5, 23, 45)) == DateTime(2026, 5, 6));
}

TEST_CASE("A zone's offset follows its summer time, and an unknown zone brings its own")
{
    struct Case {
        int Month;
        Timezone Zone;
        double Hours;
    };
    for (auto const& [month, zone, hours] : {
             Case{7, {"Europe/Copenhagen", 100}, 2},
             Case{1, {"Europe/Copenhagen", 100}, 1},
             Case{7, {"Romance Standard Time", 0}, 2},
             Case{7, {"Somewhere/Else", 530}, 5.5},
             Case{7, {"Somewhere/Else", -530}, -5.5},
             Case{7, {" ", 530}, 0},
         }) {
        CAPTURE(zone.Name);
        CHECK(TimezoneUtils::GetOffsetForZone(DateTime(2026, month, 1), zone).TotalHours() == hours);
    }

    Device::StandIn<Device::SimulatedClock> clock;
    clock->Now = DateTime(2026, 7, 1, 9);
    clock->Offset = TimeSpan(1, 0, 0);
    CHECK(TimezoneUtils::GetCurrentTimeInZone({"Europe/Copenhagen", 100}).ToText()
        == DateTime(2026, 7, 1, 11, 0, 0, TimeSpan(2, 0, 0)).ToText());
}
