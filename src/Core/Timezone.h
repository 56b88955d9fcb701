#pragma once

#include <string>

#include "Core/DateTime.h"
#include "Core/Record.h"

namespace Lark {

// The time zone of a club or a device.
struct Timezone {
    std::string Name; // As the time-zone database has it. Blank: UTC.
    int Offset = 0;   // For unknown names: hours and minutes in one number, 200 for +02:00, -330 for -03:30.

    friend bool operator==(Timezone const&, Timezone const&) = default;

    static MemberTable const& Members();
};

// A zone's offset depends on the date, so nothing outside asks for one: these two take that of the right moment. Times
// that are not set stay so.
namespace TimezoneUtils {

// The same instant on the zone's clock. What belongs to a day, a month or a year there goes by it.
DateTime ToZone(DateTime value, Timezone const& zone);

// The instant at which the zone's clock shows this date and time. One that is skipped in spring moves on by an hour.
DateTime WithZone(DateTime value, Timezone const& zone);

bool IsKnown(std::string const& name);

// For developers: logs zones without a name, and unknown ones.
void SetDebugMode(bool isOn);

}

}
