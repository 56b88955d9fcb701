/*
 * Finds the offset that a time zone has at a given moment and applies it to dates. ToZone starts
 * from an instant and WithZone from what the clock shows; both get the offset from
 * GetOffsetForZone, which asks ICU's zone or falls back on the fixed offset of the record. Zones
 * are kept in a map behind a mutex, shared by all callers.
 */
#include "Core/Timezone.h"

#include <atomic>
#include <map>
#include <memory>
#include <mutex>

#include <unicode/timezone.h>

#include "Core/Format.h"
#include "Core/Log.h"
#include "Core/MemberTable.h"
#include "Core/Text.h"

namespace Lark {

namespace {

using ZonePtr = std::shared_ptr<icu::TimeZone const>;

std::atomic<bool> s_debugMode = false;

ZonePtr FindZone(std::string const& name)
{
    // Each name is looked up once.
    static std::mutex mutex;
    static std::map<std::string, ZonePtr> zones;
    std::scoped_lock const lock(mutex);
    // Inserts an empty entry first. The lock is held until it is filled, so no other thread takes
    // it for an unknown zone. Names that aren't found stay as null and aren't searched again.
    auto const [entry, isNew] = zones.try_emplace(name);
    if (!isNew)
        return entry->second;

    auto const id = icu::UnicodeString::fromUTF8(name);
    ZonePtr zone(icu::TimeZone::createTimeZone(id));
    // ICU returns its unknown zone rather than null for a name it doesn't have, so the name is
    // then tried as a Windows one.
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

// Includes daylight saving. The milliseconds since 1970 are those of the zone's clock if `isLocal`, else of UTC.
TimeSpan GetOffsetForZone(int64_t milliseconds, bool isLocal, Timezone const& zone)
{
    // Comes before the lookup, so the record's Offset is ignored when the name is blank.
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
        // For -330 this is -30 - 180 = -210 minutes: division truncates towards zero, so both
        // parts keep the sign.
        return FixedOffset(zone.Offset);
    }
    int32_t standard = 0;
    int32_t daylight = 0;
    UErrorCode error = U_ZERO_ERROR;
    known->getOffset(double(milliseconds), isLocal, standard, daylight, error);
    // ICU gives the two parts separately: Paris in summer has one hour of each, so +02:00.
    return TimeSpan::FromMilliseconds(standard + daylight);
}

}

MemberTable const& Timezone::Members()
{
    static auto const table = MemberTable::Of<Timezone>({Field<&Timezone::Name>(), Field<&Timezone::Offset>()});
    return table;
}

namespace TimezoneUtils {

DateTime ToZone(DateTime value, Timezone const& zone)
{
    return value.IsDefault() ? value : value.ToOffset(GetOffsetForZone(value.UnixMilliseconds(), false, zone));
}

DateTime WithZone(DateTime value, Timezone const& zone)
{
    if (value.IsDefault())
        return value;
    // Reads the date and time as if they were UTC, which gives the milliseconds of the zone's own
    // clock.
    auto const shown = value.WithOffset({}).UnixMilliseconds();
    // ToZone takes the offset again, from the instant found. If a skipped 02:30 in Paris gets
    // +01:00, that is 01:30 UTC, where +02:00 already holds, so the result shows 03:30.
    return ToZone(value.WithOffset(GetOffsetForZone(shown, true, zone)), zone);
}

// Windows names count as known too, since FindZone translates them.
bool IsKnown(std::string const& name) { return FindZone(name) != nullptr; }

void SetDebugMode(bool isOn) { s_debugMode = isOn; }

}

}
