/*
 * Checks the formatting of numbers, dates, spans and whole texts against tables of patterns and
 * expected results. Texts with numbered places hand each pattern on to the formatter of the
 * value's type, so the same patterns work alone and inside a text. The expected texts pin the
 * rounding, the signs and the treatment of faulty places.
 */
#include "Core/Format.h"

#include <doctest/doctest.h>

using namespace Lark;

TEST_CASE("Numbers follow every pattern that the application uses")
{
    struct Case {
        double Value;
        char const* Pattern;
        char const* Text;
    };
    // Halves are rounded away from zero by the decimal digits: 2.675 gives 2.68 although the
    // double lies slightly below. Up to three sections serve positive, negative and zero values,
    // and the rounded value picks one: -0.004 with two decimals uses the third. A negative section
    // writes its own sign, so -0.26 in a section without a minus is 0.3.
    Case const cases[] = {
        {1234.5, "", "1234.5"},
        {5, "G", "5"},
        {-0.0, "", "0"},
        {1234567.891, "N1", "1,234,567.9"},
        {-1234, "N0", "-1,234"},
        {999.95, "N1", "1,000.0"},
        {4.25, "F1", "4.3"},
        {2.675, "F2", "2.68"},
        {-0.004, "F2", "0.00"},
        {12.6, "F0", "13"},
        {9.5, "F0", "10"},
        {0.5, "F0", "1"},
        {0.4, "F0", "0"},
        {1e21, "F0", "1000000000000000000000"},
        {3, "F", "3.00"},
        {0.154, "P0", "15 %"},
        {1, "P0", "100 %"},
        {7, "D2", "07"},
        {-7, "D2", "-07"},
        {12.34, "0.#", "12.3"},
        {12, "0.#", "12"},
        {12, "0.0", "12.0"},
        {0.5, "0.00", "0.50"},
        {1.2, "0.#M", "1.2M"},
        {10, "0.#K", "10K"},
        {512.4, "0 B", "512 B"},
        {3, "+0;-0;E", "+3"},
        {-2, "+0;-0;E", "-2"},
        {0, "+0;-0;E", "E"},
        {0, "+0;-0;'E'", "E"},
        {0, "+#;-#;0", "0"},
        {-12, "+#;-#;'E'", "-12"},
        {5, "#; ;0", "5"},
        {-5, "#; ;0", " "},
        {0, "#; ;0", "0"},
        {0, "#; ;#", ""},
        {0, "#.#", ""},
        {0.5, "#.#", ".5"},
        {0.04, "+0.0;-0.0;0.0", "0.0"},
        {-0.26, "+0.0;0.0;0.0", "0.3"},
        {-0.004, "+0.00;-0.00;±0.00", "±0.00"},
        {-1.5, "+0.00;-0.00;±0.00", "-1.50"},
        {0, "+0.#;-0.#;+0", "+0"},
        {0.456, "0%", "46%"},
        {0.4567, "0.0%", "45.7%"},
        {7, "00", "07"},
        {123, "00", "123"},
        {1234.5, "####0.00", "1234.50"},
        {1234567, "#,##0", "1,234,567"},
        {12, "#,##0", "12"},
        {-3.4, "0", "-3"},
        {-0.4, "0", "0"},
        {8, "'0'#\\#", "08#"},
    };
    for (auto const& [value, pattern, text] : cases) {
        CAPTURE(value);
        CAPTURE(pattern);
        CHECK(Format::Number(value, pattern) == text);
    }
    // A float is written with its own short digits; widened to double it would show 12.699999809.
    CHECK(Format::Number(12.7f, "") == "12.7");
    // Rounded from the digits 0.145 as well, though the float itself is a little smaller.
    CHECK(Format::Number(0.145f, "F2") == "0.15");
    // The smallest value has no positive counterpart in its type, so it can't be formatted by
    // negating it first.
    CHECK(Format::Number(INT64_MIN, "N0") == "-9,223,372,036,854,775,808");
}

TEST_CASE("Dates follow patterns, in the words of a region")
{
    // Dereferenced unchecked, as the text is a valid constant.
    DateTime const time = *DateTime::Parse("2026-05-01T14:07:09.123+02:00");
    struct Case {
        char const* Pattern;
        char const* Text;
    };
    // A letter alone names a whole format, so d is the short date; the percent sign in %d makes it
    // the day's number.
    Case const cases[] = {
        {"d", "05/01/2026"},
        {"g", "05/01/2026 14:07"},
        {"D", "Friday, 01 May 2026"},
        {"s", "2026-05-01T14:07:09"},
        {"dd.MM.yyyy", "01.05.2026"},
        {"d.M.yyyy", "1.5.2026"},
        {"yyyy-MM-dd HH:mm:ss", "2026-05-01 14:07:09"},
        {"ddd d MMM yy", "Fri 1 May 26"},
        {"h:mm tt", "2:07 PM"},
        {"HH'h'mm.fff zzz", "14h07.123 +02:00"},
        {"%d", "1"},
        {"MMMM", "May"},
    };
    for (auto const& [pattern, text] : cases) {
        CAPTURE(pattern);
        CHECK(Format::Date(time, pattern) == text);
    }

    Culture culture;
    // Replaces the pattern behind the single letter d, and below it the one month name that this
    // date needs.
    culture.ShortDate = "d. MMMM yyyy";
    culture.Months[4] = "Mai";
    CHECK(Format::Date(time, "d", culture) == "1. Mai 2026");
    // The backslash makes the colon a literal character.
    CHECK(Format::Span(TimeSpan(1, 5, 9), "hh\\:mm") == "01:05");
    // 25 hours are taken apart into a day and an hour.
    CHECK(Format::Span(TimeSpan(25, 5, 9), "d'd 'h\\h") == "1d 1h");
}

TEST_CASE("Places in a text are filled by number, with a pattern of their own")
{
    CHECK(Format::Text("{0}:{1:00} {2}", 9, 5, std::string("am")) == "9:05 am");
    // Places can be used in any order, and doubled braces stand for single ones.
    CHECK(Format::Text("{1}{0:F1}{{x}}", 2.25, true) == "True2.3{x}");
    // The number after the comma is a width: positive aligns to the right, negative to the left.
    CHECK(Format::Text("[{0,4}|{0,-3}]", 7) == "[   7|7  ]");
    // An empty optional fills its place with nothing.
    CHECK(Format::Text("{0:0.#} KB {1}", 1.26f, std::optional<int>()) == "1.3 KB ");
    CHECK(Format::Text("date_min:{0:yyyy-MM-dd} ", DateTime(2026, 5, 1)) == "date_min:2026-05-01 ");
    // There is only one argument, so place 1 stays as written, as do a name in braces and a lone
    // brace.
    CHECK(Format::Text("{1} {a} {", 1) == "{1} {a} {");
    // The colon after the 0 starts the pattern; the escaped one belongs to it.
    CHECK(Format::Text("{0:hh\\:mm}", TimeSpan(9, 30, 0)) == "09:30");
}
