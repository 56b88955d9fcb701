/*
 * Formats one date for several country codes and compares the short and long forms, then looks up
 * month and country names by language.
 */
#include "Core/Cultures.h"

#include <doctest/doctest.h>

using namespace Lark;

TEST_CASE("Each country writes dates in its way")
{
    struct Case {
        char const* Country;
        char const* ShortDate;
        char const* LongDate;
    };
    // Day and month are both below 10, which shows who writes leading zeros.
    DateTime const date(2026, 5, 1);
    for (auto const& [country, shortDate, longDate] : {
             Case{"DE", "01.05.2026", "Freitag, 1. Mai 2026"},
             Case{"US", "5/1/2026", "Friday, May 1, 2026"},
             Case{"GB", "01/05/2026", "Friday, 1 May 2026"},
             Case{"SE", "2026-05-01", "fredag 1 maj 2026"},
             Case{"ES", "1/5/2026", "viernes, 1 de mayo de 2026"},
             Case{"XX", "05/01/2026", "Friday, 01 May 2026"},
             Case{"", "05/01/2026", "Friday, 01 May 2026"},
         }) {
        // An unknown code and an empty one give the same fallback texts, while the name of an
        // unknown country is empty.
        CHECK(Format::Date(date, "d", Cultures::OfCountry(country)) == shortDate);
        CHECK(Format::Date(date, "D", Cultures::OfCountry(country)) == longDate);
    }
    // Months count from 0, so 4 is May.
    CHECK(Cultures::OfLanguage("de").Months[4] == "Mai");
    CHECK(Cultures::CountryName("SE", "de") == "Schweden");
    CHECK(Cultures::CountryName("XX", "de").empty());
}
