/*
 * Builds a Culture from ICU's data and looks up the names of countries. OfCountry and OfLanguage
 * make a language tag, from which Of finds the full locale. It starts with the invariant culture
 * and replaces its patterns and names by those of the locale, so whatever ICU can't supply keeps
 * the invariant value. The patterns pass through TranslatePattern, because ICU and Format use
 * different letters.
 */
#include "Core/Cultures.h"

#include <memory>
#include <string_view>

#include <unicode/dtfmtsym.h>
#include <unicode/locid.h>
#include <unicode/region.h>
#include <unicode/smpdtfmt.h>

namespace Lark::Cultures {

namespace {

std::string ToUtf8(icu::UnicodeString const& text)
{
    std::string result;
    text.toUTF8String(result);
    return result;
}

// ICU's letters for what Format writes.
std::string TranslatePattern(std::string_view pattern)
{
    // Works on runs of one letter, as their length carries meaning: "EEEE, d MMMM y" becomes
    // "dddd, d MMMM yyyy".
    std::string result;
    for (size_t i = 0; i < pattern.size();) {
        char const letter = pattern[i];
        // At the end of the pattern nothing else is found, and min turns npos into the size.
        size_t const end = std::min(pattern.find_first_not_of(letter, i), pattern.size());
        size_t const count = end - i;
        i = end;
        if (letter == '\'') {
            // A pair of quotes is an apostrophe and stays a pair. A single one opens literal text,
            // which is copied up to the closing quote, so that the letters in "d 'de' MMMM" aren't
            // translated.
            auto const quoted = count % 2 == 0 ? i : std::min(pattern.find('\'', i), pattern.size());
            result.append("'").append(pattern.substr(i, quoted - i)).append("'");
            i = std::min(quoted + (quoted == i ? 0 : 1), pattern.size());
        } else if (letter == 'y') {
            // Years are written in full, also where ICU has "yy".
            result += "yyyy";
        } else if (letter == 'L') {
            result.append(count, 'M');
        } else if (letter == 'E' || letter == 'c') {
            result += count < 4 ? "ddd" : "dddd";
        } else if (letter == 'a' || letter == 'b' || letter == 'B') {
            result += "tt";
        } else if (letter != 'G') {
            // Only the era, G, is dropped. Letters that mean the same on both sides and separators
            // are copied.
            result.append(count, letter);
        }
    }
    return result;
}

std::string Pattern(icu::DateFormat* format, std::string const& otherwise)
{
    // Takes ownership first, so the format is freed on each way out. A null format fails the cast
    // below and gives the fallback.
    std::unique_ptr<icu::DateFormat> const owner(format);
    auto const simple = dynamic_cast<icu::SimpleDateFormat*>(format);
    if (!simple)
        return otherwise;
    icu::UnicodeString pattern;
    return TranslatePattern(ToUtf8(simple->toPattern(pattern)));
}

template<size_t Count>
void CopyNames(std::array<std::string, Count>& names, icu::UnicodeString const* source, int32_t count, size_t first = 0)
{
    // Ends with the shorter of the two lists. Names beyond it keep what they had.
    for (size_t i = 0; i < Count && i + first < size_t(count); ++i)
        names[i] = ToUtf8(source[i + first]);
}

// The locale without its country or language; ICU knows which belong together most.
Culture Of(std::string const& tag)
{
    // ICU's functions do nothing once this holds a failure, so one check after the last of them
    // covers all.
    UErrorCode error = U_ZERO_ERROR;
    auto locale = icu::Locale::forLanguageTag(tag, error);
    // Adds what is missing: both "und-DK" and "da" become Danish in Denmark.
    locale.addLikelySubtags(error);
    icu::Region::getInstance(locale.getCountry(), error); // Fails for countries that there are none of.
    icu::DateFormatSymbols const symbols(locale, error);
    auto result = Culture::Invariant();
    if (U_FAILURE(error))
        return result;

    using icu::DateFormat;
    result.ShortDate = Pattern(DateFormat::createDateInstance(DateFormat::kShort, locale), result.ShortDate);
    result.LongDate = Pattern(DateFormat::createDateInstance(DateFormat::kFull, locale), result.LongDate);
    result.ShortTime = Pattern(DateFormat::createTimeInstance(DateFormat::kShort, locale), result.ShortTime);
    result.LongTime = Pattern(DateFormat::createTimeInstance(DateFormat::kMedium, locale), result.LongTime);
    int32_t count = 0;
    auto names = symbols.getMonths(count, icu::DateFormatSymbols::FORMAT, icu::DateFormatSymbols::WIDE);
    CopyNames(result.Months, names, count);
    names = symbols.getMonths(count, icu::DateFormatSymbols::FORMAT, icu::DateFormatSymbols::ABBREVIATED);
    CopyNames(result.ShortMonths, names, count);
    names = symbols.getWeekdays(count, icu::DateFormatSymbols::FORMAT, icu::DateFormatSymbols::WIDE);
    // ICU leaves index 0 empty and has Sunday at 1, so skipping one puts Sunday first.
    CopyNames(result.Days, names, count, 1); // Days count from 1.
    names = symbols.getWeekdays(count, icu::DateFormatSymbols::FORMAT, icu::DateFormatSymbols::ABBREVIATED);
    CopyNames(result.ShortDays, names, count, 1);
    names = symbols.getAmPmStrings(count);
    CopyNames(result.HalfDays, names, count);
    return result;
}

}

Culture OfCountry(std::string const& countryCode)
{
    // "und" is the tag for an undetermined language, which leaves the choice to ICU. Codes of
    // another length never reach it.
    return countryCode.size() == 2 ? Of("und-" + countryCode) : Culture::Invariant();
}

Culture OfLanguage(std::string const& languageCode)
{
    return languageCode.size() == 2 ? Of(languageCode) : Culture::Invariant();
}

std::string CountryName(std::string const& countryCode, std::string const& languageCode)
{
    icu::UnicodeString name;
    icu::Locale("", countryCode.c_str()).getDisplayCountry(icu::Locale(languageCode.c_str()), name);
    auto const text = ToUtf8(name);
    return text == countryCode ? "" : text; // ICU gives back what it doesn't know.
}

}
