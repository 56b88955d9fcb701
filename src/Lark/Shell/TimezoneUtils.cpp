#include "Lark/Shell/TimezoneUtils.h"

#include <map>
#include <memory>

#include <unicode/timezone.h>

#include "Core/Text.h"

namespace Lark::Shell::TimezoneUtils {

namespace {

// None when no database has it.
std::unique_ptr<icu::TimeZone> FindZone(std::string const& name)
{
    auto const isKnown = [](icu::TimeZone const& zone) { return zone != icu::TimeZone::getUnknown(); };
    auto const id = icu::UnicodeString::fromUTF8(name);
    std::unique_ptr<icu::TimeZone> zone(icu::TimeZone::createTimeZone(id));
    if (zone && isKnown(*zone))
        return zone;
    icu::UnicodeString converted;
    UErrorCode status = U_ZERO_ERROR;
    icu::TimeZone::getIDForWindowsID(id, nullptr, converted, status);
    if (U_FAILURE(status) || converted.isEmpty())
        return nullptr;
    return std::unique_ptr<icu::TimeZone>(icu::TimeZone::createTimeZone(converted));
}

}

TimeSpan GetOffsetForZone(DateTime value, Timezone const& zone)
{
    if (Text::IsBlank(zone.Name))
        return {};

    static std::map<std::string, std::unique_ptr<icu::TimeZone>> zones;
    auto const [entry, isNew] = zones.try_emplace(zone.Name);
    if (isNew)
        entry->second = FindZone(zone.Name);
    if (!entry->second)
        return TimeSpan(zone.Offset / 100, zone.Offset % 100, 0);

    int32_t rawOffset = 0;
    int32_t summerOffset = 0;
    UErrorCode status = U_ZERO_ERROR;
    entry->second->getOffset(double(value.UnixMilliseconds()), false, rawOffset, summerOffset, status);
    return TimeSpan::FromMilliseconds(rawOffset + summerOffset);
}

}
