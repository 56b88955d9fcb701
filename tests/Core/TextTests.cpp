/*
 * Checks the basic text functions: lengths and cuts in UTF-16 units over UTF-8 strings,
 * conversion, letter case, white space and plain numbers.
 */
#include <doctest/doctest.h>

#include "Core/Text.h"

using namespace Lark;

TEST_CASE("Lengths count 16-bit units, and a cut leaves no half character")
{
    CHECK(Text::Length("Häme") == 4);
    // The emoji is a surrogate pair and counts as 2, so the sum is 1 + 2 + 1.
    CHECK(Text::Length("a😀b") == 4);
    CHECK(Text::Left("Häme", 2) == "Hä");
    // A cut at 2 would fall inside the pair, so the result is shorter than asked for.
    CHECK(Text::Left("a😀b", 2) == "a");
    CHECK(Text::Left("a😀b", 3) == "a😀");
    CHECK(Text::Left("abc", 0) == "");
    CHECK(Text::Left("abc", 9) == "abc");
}

TEST_CASE("Text goes to UTF-16 and back, broken bytes become a replacement character")
{
    CHECK(Text::ToUtf16("ä😀") == u"ä😀");
    CHECK(Text::ToUtf8(u"ä😀") == "ä😀");
    CHECK(Text::ToUtf16("a\xFF") == u"a\uFFFD");
}

TEST_CASE("Letter case and white space are those of all scripts")
{
    CHECK(Text::ToLower("ÄÖ Ω") == "äö ω");
    CHECK(Text::ToUpper("äö ω") == "ÄÖ Ω");
    CHECK(Text::ContainsIgnoringCase("Örebro GK", "öREB"));
    // The no-break space and the em space are trimmed like ASCII blanks.
    CHECK(Text::Trim(" \t\u00A0 Old Course \u2003\n") == "Old Course");
    CHECK(Text::IsBlank("\u00A0 "));
    CHECK_FALSE(Text::IsBlank(" a "));
}

TEST_CASE("ParseInt takes plain whole numbers only")
{
    CHECK(Text::ParseInt(" +12 ") == 12);
    CHECK(Text::ParseInt("-7") == -7);
    // Stricter than StringExtensions::AsInt, which reads "1.0" as 1. A number one above the range
    // of int is refused too.
    for (auto const* const text : {"", "1.0", "1 2", "+-5", "2147483648", "12a"}) {
        CAPTURE(text);
        CHECK_FALSE(Text::ParseInt(text));
    }
}
