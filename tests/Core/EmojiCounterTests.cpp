/*
 * Counts emoji and other characters in short texts made of several code points.
 */
#include <doctest/doctest.h>

#include "Core/EmojiCounter.h"

using namespace Lark;

TEST_CASE("Emoji are counted apart from other characters, marks with the character before them")
{
    using EmojiCounter::Count;
    CHECK(EmojiCounter::CountCharacters("ab😀") == Count{.NonEmoji = 2, .Emoji = 1});
    // The variation selector U+FE0F belongs to the heart and adds nothing to either count.
    CHECK(EmojiCounter::CountCharacters("\u2764\uFE0F") == Count{.NonEmoji = 0, .Emoji = 1});
    // The combining accent joins the e.
    CHECK(EmojiCounter::CountCharacters("e\u0301") == Count{.NonEmoji = 1, .Emoji = 0});
    // The joiner between two emoji is a character of its own.
    CHECK(EmojiCounter::CountCharacters("👩\u200D💻") == Count{.NonEmoji = 1, .Emoji = 2});
}
