/*
 * Changes parts of dates, optionally logging each step through Tell, and tells the time in a zone.
 * One debug flag serves the whole file, and the service's constructor sets it.
 */
#include "Lark/Base/TimeService.h"

#include <string>

#include "Core/Log.h"
#include "Device/Clock.h"
#include "Lark/Base/ServerTime.h"

namespace Lark {

namespace {

bool s_debugMode = false;

DateTime Tell(char const* operation, DateTime value, DateTime result)
{
    if (s_debugMode)
        Log::Info("DTOUtils::" + std::string(operation) + ": " + value.ToText() + " -> " + result.ToText());
    return result;
}

}

namespace DateTimeOffsetUtils {

DateTime ChangeTime(DateTime value, TimeSpan newTime)
{
    // Seconds become 0 and the offset is kept, even if the zone has another one at the new time.
    return Tell("ChangeTime", value,
        DateTime(value.Year(), value.Month(), value.Day(), newTime.Hours(), newTime.Minutes(), 0, value.Offset()));
}

DateTime ChangeDate(DateTime value, DateTime newDate)
{
    return Tell("ChangeDate", value,
        DateTime(newDate.Year(), newDate.Month(), newDate.Day(), value.Hour(), value.Minute(), 0, value.Offset()));
}

DateTime RoundToNextOnTheHour(DateTime value)
{
    // 10:20:30 gets 40 minutes, becoming 11:00:30 and then 11:00:00; 10:00:30 becomes 10:00:00.
    return Tell("RoundToNextOnTheHour", value,
        RemoveSeconds(value.Minute() == 0 ? value : value.AddMinutes(60 - value.Minute())));
}

DateTime RemoveSeconds(DateTime value) { return value.AddSeconds(-value.Second()); }

}

namespace TimezoneUtils {

Timezone DeviceZone() { return {.Name = Device::Clock::Get().TimeZone()}; }
DateTime GetCurrentTimeInZone(Timezone const& zone) { return ToZone(ServerTime::Time(), zone); }

}

TimeService::TimeService(bool debugMode)
{
    // Shared by all callers, so the service constructed last decides.
    s_debugMode = debugMode;
    TimezoneUtils::SetDebugMode(debugMode);
    if (debugMode)
        Log::Info("DTOUtils::Constructor: Debug mode enabled");
}

void TimeService::Dispose() { ServerTime::Clear(); }

}
