#pragma once

#include <string>
#include <string_view>

#include "Core/DateTime.h"
#include "Core/Format.h"

// Formats dates for the device's country, regardless of the application's language. Times are always in 24-hour format.
namespace Lark::Texts::Globalization {

Culture const& DeviceFormatCulture(); // A new country counts from the next start on.

std::string ToLocalizedDate(DateTime date, std::string_view format);
std::string ToLocalizedTime(DateTime date);
std::string ToLocalizedDateTime(DateTime date);

// A country in the language of the application. English has the server's own name, as have countries that no language
// table knows.
std::string ToLocalizedCountry(std::string const& countryCode, std::string const& serverName);

}
