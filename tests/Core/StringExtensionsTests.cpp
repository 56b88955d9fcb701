/*
 * Checks the string helpers that read numbers, words and addresses typed by people, and those that
 * shorten, hide, compare or digest text. Where a default is passed, the tests choose one that
 * differs from the value a wrong reading would give.
 */
#include <doctest/doctest.h>

#include "Core/StringExtensions.h"

using namespace Lark;
using namespace Lark::StringExtensions;

TEST_CASE("Whole numbers are read as people write them, all else gives the default")
{
    struct Row {
        char const* Text;
        int Number;
    };
    // Rows with -1 are those that fall back to the default. Parentheses or a trailing minus make a
    // number negative, and an exponent is fine as long as the value stays whole: 1500e-2 is 15,
    // while 1.5 is refused, not rounded.
    for (auto const& row : std::initializer_list<Row>{
             {"42", 42},
             {" (42) ", -42},
             {"1,000", 1000},
             {"1e3", 1000},
             {"1.0", 1},
             {"1500e-2", 15},
             {"+7", 7},
             {"7 -", -7},
             {"¤5", 5},
             {"-2147483648", -2147483648},
             {"0e99999999", 0},
             {"1.5", -1},
             {"0.5", -1},
             {"", -1},
             {" ", -1},
             {"2147483648", -1},
             {"(42", -1},
             {"--1", -1},
             {"12a", -1},
             {"1e99999999", -1},
             {"1e-99999999", -1},
         }) {
        CAPTURE(row.Text);
        CHECK(AsInt(row.Text, -1) == row.Number);
    }
    CHECK(AsLong("9223372036854775807") == INT64_MAX);
    // One above the largest 64-bit number gives the default, not a wrapped or clamped value.
    CHECK(AsLong("9223372036854775808", 3) == 3);
}

TEST_CASE("Fractions are read with a point, whatever the size")
{
    CHECK(AsDouble("-12.75") == -12.75);
    // A comma only groups digits and is dropped, so this isn't one and a half.
    CHECK(AsDouble("1,5") == 15);
    CHECK(AsDouble("0.0") == 0);
    // Too small a number is read as 0, while one too large, as in the next check, gives the
    // default.
    CHECK(AsDouble("1e-400", 7) == 0);
    CHECK(AsDouble("1e400", 7) == 7);
    CHECK(AsFloat("0.1") == 0.1f);
    CHECK(AsFloat("abc", 2) == 2);
}

TEST_CASE("AsBool knows the two words and the two digits")
{
    CHECK(AsBool("TRUE"));
    CHECK(AsBool(" 1 "));
    // The default is true here, so false can come only from the text having been understood.
    CHECK_FALSE(AsBool("0", true));
    CHECK_FALSE(AsBool("false", true));
    CHECK(AsBool("2", true));
    CHECK_FALSE(AsBool("yes"));
}

TEST_CASE("IsEmail wants a name, a label and an ending")
{
    for (auto const* const text : {"a.b+c@lark-golf.com", "x@y.co.uk", "A_1%@z-.aa"}) {
        CAPTURE(text);
        CHECK(IsEmail(text));
    }
    // Each breaks one rule, among them an ending of a single letter, an empty label, a space, a
    // second @ and a letter outside ASCII.
    for (auto const* const text : {"", "a@b", "@b.com", "a@.com", "a@b.c", "a b@c.com", "a@b@c.com", "ä@b.com"}) {
        CAPTURE(text);
        CHECK_FALSE(IsEmail(text));
    }
}

TEST_CASE("Capitals go where sentences start")
{
    // A capital needs white space after the mark, so "fine" stays small. Letters elsewhere are
    // lowered.
    CHECK(ToCapitalize("HELLO world. how are you?fine") == "Hello world. How are you?fine");
    CHECK(ToCapitalize("a:  östersund") == "A:  Östersund");
    // Unlike ToCapitalize, this leaves the rest of the text as it is.
    CHECK(UppercaseFirst("örebro GK") == "Örebro GK");
    CHECK(UppercaseFirst("") == "");
}

TEST_CASE("Truncate drops what dangles at the cut and adds the suffix on top")
{
    // The cut at 6 leaves "Hello,", whose comma is dropped. The suffix isn't counted, so the
    // result has 8 characters.
    CHECK(Truncate("Hello, world", 6, "...") == "Hello...");
    CHECK(Truncate("abc", 3, "...") == "abc");
    // A length of 0 means no limit.
    CHECK(Truncate("abc", 0, "...") == "abc");
    // The emoji takes two units, and a cut at 3 would split it, so it goes as a whole.
    CHECK(Truncate("ab😀", 3) == "ab");
    CHECK(Truncate("?!?! a", 4, "...") == "...");
}

TEST_CASE("Numbers and secrets are hidden")
{
    // Runs of 3 and of 2 digits both become four stars, which hides their length. Digits of other
    // scripts count too.
    CHECK(ObfuscateNumbers("/game/123/round/٤٥") == "/game/****/round/****");
    CHECK(Secure("pä😀") == "****");
}

TEST_CASE("An empty search keeps all but blank texts")
{
    CHECK(ContainsOrValueNull("Anna Ek", ""));
    CHECK(ContainsOrValueNull("Anna Ek", "EK"));
    CHECK_FALSE(ContainsOrValueNull(" ", ""));
    CHECK_FALSE(ContainsOrValueNull("Anna Ek", "Ekman"));
}

TEST_CASE("The edit distance stops counting above its threshold")
{
    // Swapping two neighbours is one edit, not two.
    CHECK(DamerauLevenshteinDistance("abcd", "acbd", 2) == 1);
    CHECK(DamerauLevenshteinDistance("kitten", "SITTING", 5) == 3);
    CHECK(DamerauLevenshteinDistance("abc", "xyz", 1) == TooDistant);
    CHECK(DamerauLevenshteinDistance("ABC", "abc", 0) == 0);
    // An empty text is too distant from one that isn't, even though 2 edits are within the
    // threshold.
    CHECK(DamerauLevenshteinDistance("", "ab", 5) == TooDistant);
    CHECK(DamerauLevenshteinDistance("", "", 5) == 0);
}

TEST_CASE("A login's challenge is the digest of its verifier")
{
    // The example of RFC 7636, appendix B.
    CHECK(ToURLSafeBase64(EncodeSHA256("dBjftJeZ4CVP-mB92K27uhbUJU1p1r_wW1gFWFOEjXk"))
        == "E9Melhoa2OwvFrEMTJguCHaoeK1t8URWbuGJSstw-cM");
    // Plain Base64 would give "+/8=": the two signs are replaced and the padding is dropped.
    CHECK(ToURLSafeBase64("\xFB\xFF") == "-_8");
    CHECK(ToURLSafeBase64("") == "");
    CHECK(CreateRandomString().size() == 67);
    CHECK(CreateRandomString() != CreateRandomString());
}
