/*
 * Formats dates by the device's country and names countries in the application's language. The
 * culture and the country names are kept after their first use.
 */
#include "Lark/Texts/Globalization.h"

#include <map>
#include <utility>

#include "Core/Cultures.h"
#include "Device/SystemInfo.h"
#include "Lark/Texts/Languages.h"

namespace Lark::Texts::Globalization {

Culture const& DeviceFormatCulture()
{
    static Culture const culture = Cultures::OfCountry(Device::SystemInfo::Get().Country());
    return culture;
}

std::string ToLocalizedDate(DateTime date, std::string_view format)
{
    return Format::Date(date, format, DeviceFormatCulture());
}

// Both parts have two digits, so five past nine is 09:05.
std::string ToLocalizedTime(DateTime date) { return Format::Text("{0:00}:{1:00}", date.Hour(), date.Minute()); }

std::string ToLocalizedDateTime(DateTime date) { return ToLocalizedDate(date, "d") + " " + ToLocalizedTime(date); }

std::string ToLocalizedCountry(std::string const& countryCode, std::string const& serverName)
{
    auto const& language = Languages::Current();
    if (language == "en")
        return serverName;
    // The language is part of the key, so a switch of language can't bring up names in the former
    // one.
    static std::map<std::pair<std::string, std::string>, std::string> names;
    auto const [found, isNew] = names.try_emplace({language, countryCode});
    // An empty name is kept as well, so an unknown country is looked up only once for each
    // language.
    if (isNew)
        found->second = Cultures::CountryName(countryCode, language);
    return found->second.empty() ? serverName : found->second;
}

}
