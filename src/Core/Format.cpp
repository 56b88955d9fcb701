/*
 * Turns numbers, dates and time spans into text, by standard forms such as N2 or custom patterns
 * such as #,##0.00. A number becomes a Decimal, so that rounding works on its decimal digits;
 * FormatNumber then picks a standard form or hands over to ByPattern, which chooses a section of
 * the pattern and fills it. Custom patterns of all three kinds are read by ForEachSign, so quotes
 * and backslashes mean the same in each. TextOf fills the numbered places of a text and reaches
 * the same functions through Argument::ToText.
 */
#include "Core/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <vector>

#include <fmt/format.h>

#include "Core/ValueType.h"

namespace Lark {

Culture const& Culture::Invariant()
{
    static Culture const culture;
    return culture;
}

namespace Format {

namespace {

// A number as its decimal digits: 0.d1d2d3... times ten to the power of `Point`.
struct Decimal {
    bool IsNegative = false;
    std::string Digits; // Without zeros in front and at the end; empty for 0.
    // Digits 12 are 1200 with Point 4, 0.12 with Point 0 and 0.012 with Point -1.
    int Point = 0;

    bool IsZero() const { return Digits.empty(); }

    static Decimal Of(int64_t value)
    {
        // The minus is cut from the text instead of negating the value, because the lowest int64_t
        // has no positive counterpart.
        Decimal decimal{value < 0, std::to_string(value), 0};
        if (decimal.IsNegative)
            decimal.Digits.erase(0, 1);
        decimal.Point = int(decimal.Digits.size());
        decimal.Trim();
        return decimal;
    }

    // The shortest digits that mean this number, which are those that people expect to see rounded.
    template<typename T>
    static Decimal Of(T value)
    {
        char buffer[64] = {}; // The exponent is read up to the zero behind it.
        auto const [end, error] =
            std::to_chars(buffer, buffer + sizeof(buffer) - 1, std::abs(value), std::chars_format::scientific);
        std::string_view const scientific(buffer, size_t(end - buffer));
        // Needs a finite value: infinity and NaN are written without an exponent, so FormatReal
        // keeps them away.
        size_t const exponent = scientific.find('e');
        // Scientific form has one digit before its point and Decimal has none, so the exponent
        // goes up by one. 0.05 is 5e-02 and gets Point -1; 1234.5 is 1.2345e+03 and gets Point 4.
        Decimal decimal{
            std::signbit(value), std::string(scientific.substr(0, exponent)), std::atoi(buffer + exponent + 1) + 1};
        std::erase(decimal.Digits, '.');
        decimal.Trim();
        return decimal;
    }

    // Halves away from zero.
    void Round(int decimals)
    {
        // The index of the first digit to drop. 1.005 has the digits 1005 and Point 1, so with two
        // decimals index 3 decides: its 5 turns 100 into 101, which is 1.01.
        int const kept = Point + decimals;
        if (kept >= int(Digits.size()))
            return;
        // Below 0, even the first digit lies too far behind to round up, as in 0.06 without
        // decimals.
        bool const isUp = kept >= 0 && Digits[size_t(kept)] >= '5';
        Digits.resize(size_t(std::max(kept, 0)));
        if (isUp) {
            // Nines at the end become zeros, which aren't stored, and the digit before them goes
            // up. If no other digit is left, a 1 appears one place further ahead: 9.996 with two
            // decimals goes from 999 to 1 with Point 2, which is 10.
            size_t const last = Digits.find_last_not_of('9');
            Digits.resize(last == std::string::npos ? 0 : last + 1);
            if (Digits.empty()) {
                Digits = "1";
                ++Point;
            } else {
                ++Digits.back();
            }
        }
        Trim();
    }

    char DigitAt(int position) const
    {
        // Positions outside the digits read as zeros, which is why Trim may drop those and why
        // Whole and Fraction may ask beyond both ends.
        return position >= 0 && position < int(Digits.size()) ? Digits[size_t(position)] : '0';
    }

    // The digits before the decimal point, at least `count`.
    std::string Whole(int count) const
    {
        // A number below 1 has no whole digits of its own: 0.05 gives an empty text for a count of
        // 0, and "0" for 1.
        std::string text(size_t(std::max(count - std::max(Point, 0), 0)), '0');
        for (int i = 0; i < Point; ++i)
            text += DigitAt(i);
        return text;
    }

    std::string Fraction(int decimals) const
    {
        // A negative Point yields the zeros right behind the decimal point: 0.05 has Point -1, so
        // two decimals read positions -1 and 0, "05".
        std::string text;
        for (int i = 0; i < decimals; ++i)
            text += DigitAt(Point + i);
        return text;
    }

    // Restores the rule for Digits after a change. A zero in front is counted by Point, so
    // removing it lowers Point; one at the end isn't. Zero itself gets Point 0, because Whole
    // writes as many digits as Point says.
    void Trim()
    {
        size_t const first = Digits.find_first_not_of('0');
        if (first == std::string::npos) {
            Digits.clear();
            Point = 0;
            return;
        }
        Digits.erase(0, first);
        Point -= int(first);
        Digits.erase(Digits.find_last_not_of('0') + 1);
    }
};

std::string Grouped(std::string digits)
{
    // Goes from right to left, so that an insertion doesn't move the places still to come: 1234567
    // becomes 1234,567 and then 1,234,567. A sign would be counted as a digit, so callers add it
    // afterwards.
    for (int i = int(digits.size()) - 3; i > 0; i -= 3)
        digits.insert(size_t(i), ",");
    return digits;
}

std::string Fixed(Decimal decimal, int decimals, bool isGrouped)
{
    decimal.Round(decimals);
    // Decided after rounding, so that -0.001 with two decimals is "0.00" without a minus.
    std::string text = decimal.IsNegative && !decimal.IsZero() ? "-" : "";
    text += isGrouped ? Grouped(decimal.Whole(1)) : decimal.Whole(1);
    if (decimals > 0)
        text += "." + decimal.Fraction(decimals);
    return text;
}

// Walks through a pattern and tells its signs from texts in quotes or behind a backslash.
template<typename Sign, typename Literal>
void ForEachSign(std::string_view pattern, Sign sign, Literal literal)
{
    for (size_t i = 0; i < pattern.size(); ++i) {
        char const character = pattern[i];
        if (character == '\\' && i + 1 < pattern.size()) {
            literal(pattern.substr(++i, 1));
        } else if (character == '\'' || character == '"') {
            // A quote that isn't closed reaches to the end of the pattern.
            size_t const end = std::min(pattern.find(character, i + 1), pattern.size());
            literal(pattern.substr(i + 1, end - i - 1));
            i = end;
        } else {
            // `sign` must return at least 1; with 0 the loop would stay at this character forever.
            i += sign(i) - 1; // The number of characters that it took.
        }
    }
}

// Cuts at semicolons outside quotes. There is at least one section, even for an empty pattern, so
// ByPattern can use the first without asking. The sections are views into `pattern`.
std::vector<std::string_view> SplitSections(std::string_view pattern)
{
    std::vector<std::string_view> sections;
    size_t start = 0;
    ForEachSign(
        pattern,
        [&](size_t i) {
            if (pattern[i] == ';') {
                sections.push_back(pattern.substr(start, i - start));
                start = i + 1;
            }
            return size_t(1);
        },
        [](std::string_view) {});
    sections.push_back(pattern.substr(start));
    return sections;
}

// One section of a number pattern. It is measured before it is filled, since the first place can
// only be written once the number of places behind it is known. #,##0.0# has 4 Places, FirstZero
// 4, 2 Decimals, 1 of them needed, and is grouped.
struct Section {
    explicit Section(std::string_view pattern) : Pattern(pattern)
    {
        bool isFraction = false;
        ForEachSign(
            pattern,
            [&](size_t i) {
                char const sign = pattern[i];
                if (sign == '.')
                    isFraction = true;
                else if (sign == '%')
                    Scale += 2;
                else if (sign == ',' && !isFraction && Places > 0)
                    IsGrouped = true;
                else if (sign == '0' || sign == '#')
                    (isFraction ? Decimals : Places) += 1;
                // The last 0 behind the point counts, but the first one before it: 0.#0 needs both
                // decimals, and 0## needs all three places.
                if (sign == '0' && isFraction)
                    NeededDecimals = Decimals;
                else if (sign == '0' && FirstZero < 0)
                    FirstZero = Places;
                return size_t(1);
            },
            [](std::string_view) {});
    }

    Decimal Round(Decimal decimal) const
    {
        // Percent is applied before rounding: 0.1234 in 0.0% becomes 12.34 and then 12.3. Zero
        // keeps its Point, as Whole would otherwise write "00".
        decimal.Point += decimal.IsZero() ? 0 : Scale;
        decimal.Round(Decimals);
        return decimal;
    }

    // Expects a number that is already rounded to Decimals, since further digits are simply cut
    // off here.
    std::string Fill(Decimal const& decimal) const
    {
        // Digits beyond the first place go before it.
        std::string whole = decimal.Whole(FirstZero < 0 ? 0 : Places - FirstZero + 1);
        if (IsGrouped)
            whole = Grouped(whole);
        // Zeros that only # asked for are taken off again: 0.5 in 0.0## goes from "500" to "5".
        std::string fraction = decimal.Fraction(Decimals);
        while (int(fraction.size()) > NeededDecimals && fraction.back() == '0')
            fraction.pop_back();

        std::string text;
        int placesLeft = Places;
        size_t wholeUsed = 0;
        size_t fractionUsed = 0;
        bool isFraction = false;
        ForEachSign(
            Pattern,
            [&](size_t i) {
                char const sign = Pattern[i];
                if ((sign == '0' || sign == '#') && !isFraction) {
                    // What is left of the digits must fit into the places behind this one.
                    --placesLeft;
                    // Steps back one digit for each place behind, along with the comma in front of
                    // it. For 1,234,567 in #,##0 the first sign writes "1,234", and the others
                    // ",5", "6" and "7". With fewer digits than places, the first signs write
                    // nothing.
                    size_t end = whole.size();
                    for (int behind = 0; behind < placesLeft && end > wholeUsed; ++behind) {
                        --end;
                        while (end > wholeUsed && whole[end - 1] == ',')
                            --end;
                    }
                    text.append(whole, wholeUsed, end - wholeUsed);
                    wholeUsed = end;
                } else if (sign == '0' || sign == '#') {
                    if (fractionUsed < fraction.size())
                        text += fraction[fractionUsed++];
                } else if (sign == '.') {
                    // Without decimals left there is no point either: 5 in 0.## is "5".
                    if (!isFraction && !fraction.empty())
                        text += '.';
                    isFraction = true;
                } else if (sign != ',') {
                    text += sign;
                }
                return size_t(1);
            },
            [&](std::string_view literal) { text += literal; });
        return text;
    }

    std::string_view Pattern;
    int Places = 0; // Digits before the decimal point.
    int FirstZero = -1; // The place from which on digits are always shown.
    int Decimals = 0; // At most.
    int NeededDecimals = 0; // At least.
    int Scale = 0;
    bool IsGrouped = false;
};

std::string ByPattern(Decimal const& decimal, std::string_view pattern)
{
    auto const sections = SplitSections(pattern);
    // An empty second section doesn't count: -3 in 0;;'none' uses the first one and gets a minus.
    // In 0;(0) it is "(3)", where the section itself shows the sign.
    bool const hasNegative = sections.size() > 1 && !sections[1].empty();

    if (!decimal.IsZero()) {
        Section const section(decimal.IsNegative && hasNegative ? sections[1] : sections[0]);
        auto const rounded = section.Round(decimal);
        // A section without digit places is only text and stays chosen whatever rounding leaves.
        // Otherwise a rounded zero moves on: 0.3 in 0;;'none' gives "none".
        if (!rounded.IsZero() || (section.Places == 0 && section.Decimals == 0))
            return (decimal.IsNegative && !hasNegative ? "-" : "") + section.Fill(rounded);
    }
    // What is rounded to zero is shown as zero.
    return Section(sections.size() > 2 && !sections[2].empty() ? sections[2] : sections[0]).Fill({});
}

// `general` makes the text without a pattern.
template<typename General>
std::string FormatNumber(Decimal const& decimal, std::string_view pattern, General const& general)
{
    if (pattern.empty())
        return general();

    int precision = -1;
    char const* const end = pattern.data() + pattern.size();
    // A letter alone, or with a number that fills the other one or two characters, is a standard
    // form. All else is a custom pattern, as is a letter that the switch below doesn't know.
    bool const isStandard = std::isalpha(uint8_t(pattern[0])) && pattern.size() <= 3
        && (pattern.size() == 1 || std::from_chars(pattern.data() + 1, end, precision).ptr == end);
    if (!isStandard)
        return ByPattern(decimal, pattern);

    // -1 means that no precision was given: 1234.5 is "1,234.50" with N and "1,235" with N0.
    int const decimals = precision < 0 ? 2 : precision;
    switch (std::toupper(uint8_t(pattern[0]))) {
    case 'N':
        return Fixed(decimal, decimals, /*isGrouped=*/true);
    case 'F':
        return Fixed(decimal, decimals, /*isGrouped=*/false);
    case 'P': {
        Decimal percent = decimal;
        // Two places are a factor of 100, without any rounding error: 0.125 becomes "12.50 %".
        percent.Point += percent.IsZero() ? 0 : 2;
        return Fixed(percent, decimals, /*isGrouped=*/true) + " %";
    }
    case 'D':
        // Here the precision is the least number of digits: 42 with D5 is "00042".
        return (decimal.IsNegative ? "-" : "") + decimal.Whole(std::max(precision, 1));
    case 'G':
    case 'R':
        return general();
    default:
        return ByPattern(decimal, pattern);
    }
}

template<typename T>
std::string FormatReal(T value, std::string_view pattern)
{
    if (!std::isfinite(value))
        return NumberText(value);
    // Negative zero equals 0 and is replaced by the plain one.
    return FormatNumber(Decimal::Of(value), pattern, [value] { return NumberText(value == 0 ? T(0) : value); });
}

// Count of equal characters from a place on.
size_t RunLength(std::string_view pattern, size_t start)
{
    size_t const end = pattern.find_first_not_of(pattern[start], start);
    return (end == std::string_view::npos ? pattern.size() : end) - start;
}

std::string Padded(int64_t value, size_t digits) { return fmt::format("{:0{}}", value, std::max<size_t>(digits, 1)); }

// The first digits of the fraction of a second.
std::string FractionText(int64_t ticks, size_t digits)
{
    // Padded to seven digits first, so that zeros in front survive, then cut and not rounded: a
    // remainder of 50000 is "0050000", and three digits of it are "005".
    return fmt::format("{:07}", std::abs(ticks) % TimeSpan::TicksPerSecond).substr(0, std::min<size_t>(digits, 7));
}

std::string StandardDate(char letter, Culture const& culture)
{
    switch (letter) {
    case 'd':
        return culture.ShortDate;
    case 'D':
        return culture.LongDate;
    case 't':
        return culture.ShortTime;
    case 'T':
        return culture.LongTime;
    case 'g':
        return culture.ShortDate + " " + culture.ShortTime;
    case 'G':
        return culture.ShortDate + " " + culture.LongTime;
    case 's':
        return "yyyy'-'MM'-'dd'T'HH':'mm':'ss";
    // Any other letter comes back as a pattern of its own, which Date then reads as a single sign.
    default:
        return std::string(1, letter);
    }
}

std::string DateSign(DateTime time, char sign, size_t count, Culture const& culture)
{
    switch (sign) {
    case 'y':
        // Padded never shortens a number, so the century is taken off first: 2024 with yy is "24".
        return count <= 2 ? Padded(time.Year() % 100, count) : Padded(time.Year(), count);
    case 'M':
        if (count >= 3)
            return (count == 3 ? culture.ShortMonths : culture.Months)[size_t(time.Month() - 1)];
        return Padded(time.Month(), count);
    case 'd':
        if (count >= 3)
            return (count == 3 ? culture.ShortDays : culture.Days)[size_t(time.DayOfWeek())];
        return Padded(time.Day(), count);
    case 'H':
        return Padded(time.Hour(), std::min<size_t>(count, 2));
    case 'h':
        // Runs from 12 over 1 to 11: hour 0 gives 12, hour 12 stays 12 and hour 13 gives 1.
        return Padded((time.Hour() + 11) % 12 + 1, std::min<size_t>(count, 2));
    case 'm':
        return Padded(time.Minute(), std::min<size_t>(count, 2));
    case 's':
        return Padded(time.Second(), std::min<size_t>(count, 2));
    case 'f':
        return FractionText(time.TimeOfDay().Ticks(), count);
    case 't': {
        auto const& name = culture.HalfDays[time.Hour() < 12 ? 0 : 1];
        return count == 1 ? name.substr(0, 1) : name;
    }
    case 'z':
    case 'K': {
        // The sign is written separately, so both parts are taken from the absolute minutes. An
        // offset of 330 minutes is "+05:30" with K or zzz, and "+05" with zz.
        int const minutes = int(std::abs(time.Offset().TotalMinutes()));
        std::string const text = (time.Offset() < TimeSpan() ? "-" : "+")
            + Padded(minutes / 60, sign == 'K' ? 2 : std::min<size_t>(count, 2));
        return sign == 'K' || count >= 3 ? text + ":" + Padded(minutes % 60, 2) : text;
    }
    default:
        return std::string(count, sign);
    }
}

}

std::string Number(int64_t value, std::string_view pattern)
{
    return FormatNumber(Decimal::Of(value), pattern, [value] { return std::to_string(value); });
}

std::string Number(double value, std::string_view pattern) { return FormatReal(value, pattern); }

std::string Number(float value, std::string_view pattern) { return FormatReal(value, pattern); }

std::string Date(DateTime time, std::string_view pattern, Culture const& culture)
{
    // Owns the standard form that `pattern` then points into, so it must live until the walk is
    // over.
    std::string standard;
    if (pattern.empty())
        pattern = "G";
    if (pattern.size() == 1)
        pattern = standard = StandardDate(pattern[0], culture);
    else if (pattern.size() == 2 && pattern[0] == '%')
        pattern.remove_prefix(1); // A single sign that would else be a standard form.

    std::string text;
    ForEachSign(
        pattern,
        [&](size_t i) {
            // A run of one sign is taken as a whole, because its length chooses the form, as with
            // MM and MMM.
            size_t const count = RunLength(pattern, i);
            text += DateSign(time, pattern[i], count, culture);
            return count;
        },
        [&](std::string_view literal) { text += literal; });
    return text;
}

std::string Span(TimeSpan span, std::string_view pattern)
{
    if (pattern.empty() || pattern == "c")
        return span.ToText();

    std::string text;
    ForEachSign(
        pattern,
        [&](size_t i) {
            size_t const count = RunLength(pattern, i);
            switch (pattern[i]) {
            case 'd':
                // The parts are shown without a sign, so a negative span reads like the positive
                // one of the same length.
                text += Padded(std::abs(span.Days()), count);
                break;
            case 'h':
                text += Padded(std::abs(span.Hours()), count);
                break;
            case 'm':
                text += Padded(std::abs(span.Minutes()), count);
                break;
            case 's':
                text += Padded(std::abs(span.Seconds()), count);
                break;
            case 'f':
                text += FractionText(span.Ticks(), count);
                break;
            default:
                text.append(count, pattern[i]);
                break;
            }
            return count;
        },
        [&](std::string_view literal) { text += literal; });
    return text;
}

std::string Argument::ToText(std::string_view pattern) const
{
    switch (_kind) {
    case Kind::Bool:
        return _integer ? "True" : "False";
    case Kind::Integer:
        return Number(_integer, pattern);
    case Kind::Double:
        return Number(_real, pattern);
    case Kind::Float:
        // Back to float, so that the shortest digits are those of the float: 0.1f stays 0.1, while
        // as a double it would show many more.
        return Number(float(_real), pattern);
    case Kind::Text:
        return std::string(_text);
    case Kind::Date:
        return Date(_date, pattern);
    case Kind::Span:
        return Span(TimeSpan::FromTicks(_integer), pattern);
    }
    return {};
}

// Replaces places such as {0} or {1,8:N2} by the arguments. Doubled braces stand for one, and a
// place that can't be read, or whose index is too high, stays in the text as it is.
std::string TextOf(std::string_view pattern, std::initializer_list<Argument> arguments)
{
    std::string text;
    for (size_t i = 0; i < pattern.size(); ++i) {
        char const character = pattern[i];
        if (character != '{' && character != '}') {
            text += character;
            continue;
        }
        if (i + 1 < pattern.size() && pattern[i + 1] == character) {
            text += character;
            ++i;
            continue;
        }
        // {index[,width][:pattern]}
        size_t const end = character == '{' ? pattern.find('}', i) : std::string_view::npos;
        // The first closing brace ends the place, so the pattern in it can't contain one. A single
        // closing brace gives an empty place, which fails below and is kept as text.
        auto const place = pattern.substr(i + 1, end == std::string_view::npos ? 0 : end - i - 1);
        char const* const placeEnd = place.data() + place.size();
        size_t index = 0;
        int width = 0;
        auto [rest, error] = std::from_chars(place.data(), placeEnd, index);
        if (error == std::errc() && rest != placeEnd && *rest == ',')
            rest = std::from_chars(rest + 1, placeEnd, width).ptr;
        // Only the brace is written here; the characters behind it follow in the next rounds.
        if (error != std::errc() || index >= arguments.size() || (rest != placeEnd && *rest != ':')) {
            text += character;
            continue;
        }
        auto const argument = arguments.begin()[index].ToText(
            rest == placeEnd ? "" : std::string_view(rest + 1, size_t(placeEnd - rest - 1)));
        // A negative width aligns to the left, a positive one to the right: {0,6:F1} with 2.25 is
        // "2.3" behind three spaces. The limit of 1000 keeps a mistyped width from filling the
        // memory.
        text += width < 0 ? fmt::format("{:<{}}", argument, std::min(-width, 1000))
                          : fmt::format("{:>{}}", argument, std::min(width, 1000));
        i = end;
    }
    return text;
}

}

}
