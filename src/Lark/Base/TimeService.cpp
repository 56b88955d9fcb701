#include "Lark/Base/TimeService.h"

#include <map>
#include <memory>
#include <string>

#include <unicode/timezone.h>

#include "Core/Format.h"
#include "Core/Log.h"
#include "Core/Text.h"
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

DateTime ChangeTime(DateTime value, TimeSpan newTime, std::optional<TimeSpan> offset)
{
    return Tell("ChangeTime", value,
        DateTime(value.Year(), value.Month(), value.Day(), newTime.Hours(), newTime.Minutes(), 0,
            offset.value_or(value.Offset())));
}

DateTime ChangeDate(DateTime value, DateTime newDate, std::optional<TimeSpan> offset)
{
    return Tell("ChangeDate", value,
        DateTime(newDate.Year(), newDate.Month(), newDate.Day(), value.Hour(), value.Minute(), 0,
            offset.value_or(value.Offset())));
}

DateTime RoundToNextOnTheHour(DateTime value)
{
    return Tell("RoundToNextOnTheHour", value,
        RemoveSeconds(value.Minute() == 0 ? value : value.AddMinutes(60 - value.Minute())));
}

DateTime RemoveSeconds(DateTime value) { return value.AddSeconds(-value.Second()); }

}

namespace TimezoneUtils {

namespace {

using ZonePtr = std::shared_ptr<icu::TimeZone const>;

ZonePtr FindZone(std::string const& name)
{
    // Each name is looked up once.
    static std::map<std::string, ZonePtr> zones;
    auto const [entry, isNew] = zones.try_emplace(name);
    if (!isNew)
        return entry->second;

    auto const id = icu::UnicodeString::fromUTF8(name);
    ZonePtr zone(icu::TimeZone::createTimeZone(id));
    if (*zone == icu::TimeZone::getUnknown()) {
        UErrorCode error = U_ZERO_ERROR;
        icu::UnicodeString commonId;
        icu::TimeZone::getIDForWindowsID(id, nullptr, commonId, error); // "Romance Standard Time"
        zone.reset(U_SUCCESS(error) && !commonId.isEmpty() ? icu::TimeZone::createTimeZone(commonId) : nullptr);
    }
    return entry->second = zone;
}

// 530 and -530 are five and a half hours.
TimeSpan FixedOffset(int offset) { return TimeSpan::FromMinutes(offset % 100 + offset / 100 * 60); }

}

TimeSpan GetOffsetForZone(DateTime value, Timezone const& zone)
{
    if (Text::IsBlank(zone.Name)) {
        if (s_debugMode)
            Log::Warning("TimezoneUtils::GetTimeZoneInfo: Invalid name");
        return {};
    }
    auto const known = FindZone(zone.Name);
    if (!known) {
        if (s_debugMode)
            Log::Error(
                Format::Text("TimezoneUtils::GetTimeZoneInfo: Unknown TZ: [{0}], [{1}]", zone.Name, zone.Offset));
        return FixedOffset(zone.Offset);
    }
    int32_t standard = 0;
    int32_t daylight = 0;
    UErrorCode error = U_ZERO_ERROR;
    known->getOffset(double(value.UnixMilliseconds()), false, standard, daylight, error);
    return TimeSpan::FromMilliseconds(standard + daylight);
}

DateTime GetCurrentTimeInZone(Timezone const& zone)
{
    auto const now = Device::Clock::Get().UtcNow();
    return now.ToOffset(GetOffsetForZone(now, zone));
}

}

TimeService::TimeService(bool debugMode)
{
    s_debugMode = debugMode;
    if (debugMode)
        Log::Info("DTOUtils::Constructor: Debug mode enabled");
}

void TimeService::Dispose() { ServerTime::Clear(); }

}
