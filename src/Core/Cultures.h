#pragma once

#include <string>

#include "Core/Format.h"

// How countries and languages write dates, and what countries are called.
namespace Lark::Cultures {

// By the main language of a country, "DK". The invariant culture for an unknown one.
Culture OfCountry(std::string const& countryCode);
// By the main country of a language, "da". The invariant culture for an unknown one.
Culture OfLanguage(std::string const& languageCode);

// "Schweden" for "SE" and "de". Empty for an unknown country.
std::string CountryName(std::string const& countryCode, std::string const& languageCode);

}
