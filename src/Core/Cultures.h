#pragma once

#include <string>

#include "Core/Format.h"

// How countries and languages write dates.
namespace Lark::Cultures {

// By the main language of a country, "DK". The invariant culture for an unknown one.
Culture OfCountry(std::string const& countryCode);
// By the main country of a language, "da". The invariant culture for an unknown one.
Culture OfLanguage(std::string const& languageCode);

}
