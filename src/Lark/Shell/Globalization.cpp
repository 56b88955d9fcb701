/*
 * Turns dates and times into text: dates by the culture of the device's country, times as
 * two-digit hours and minutes in every culture, such as 09:05.
 */
#include "Lark/Shell/Globalization.h"

#include "Core/Cultures.h"
#include "Device/SystemInfo.h"

namespace Lark::Shell::Globalization {

Culture const& DeviceFormatCulture()
{
    // Looked up at the first call and then kept, so a country that changes while the application
    // runs has no effect.
    static Culture const culture = Cultures::OfCountry(Device::SystemInfo::Get().Country());
    return culture;
}

std::string ToLocalizedDate(DateTime date, std::string_view format)
{
    return Format::Date(date, format, DeviceFormatCulture());
}

std::string ToLocalizedTime(DateTime date) { return Format::Text("{0:00}:{1:00}", date.Hour(), date.Minute()); }

std::string ToLocalizedDateTime(DateTime date) { return ToLocalizedDate(date, "d") + " " + ToLocalizedTime(date); }

}
