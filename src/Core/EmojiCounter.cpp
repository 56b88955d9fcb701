/*
 * Walks UTF-8 text by code point, joins marks to the character before them and counts each such
 * group once, as emoji or not.
 */
#include "Core/EmojiCounter.h"

#include <unicode/uchar.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

namespace Lark::EmojiCounter {

namespace {

bool IsMark(UChar32 character) { return (U_GET_GC_MASK(character) & U_GC_M_MASK) != 0; }

// Marks that follow these are characters of their own.
bool StandsAlone(UChar32 character)
{
    return (U_GET_GC_MASK(character) & (U_GC_M_MASK | U_GC_CF_MASK | U_GC_CC_MASK | U_GC_CN_MASK | U_GC_CS_MASK)) != 0;
}

// Everything above U+FFFF counts as an emoji, whatever its category.
bool IsEmoji(UChar32 character) { return u_charType(character) == U_OTHER_SYMBOL || U_IS_SUPPLEMENTARY(character); }

}

Count CountCharacters(std::string_view text)
{
    Count count;
    auto const length = int32_t(text.size());
    for (int32_t offset = 0; offset < length;) {
        UChar32 character = 0;
        U8_NEXT_OR_FFFD(text.data(), offset, length, character);
        bool isEmoji = IsEmoji(character);
        bool takesMarks = !StandsAlone(character);
        while (takesMarks && offset < length) {
            // Reads ahead on a copy of the offset, so that a character that is no mark is left for
            // the outer loop. "e" with U+0301 adds one to NonEmoji.
            auto next = offset;
            U8_NEXT_OR_FFFD(text.data(), next, length, character);
            takesMarks = IsMark(character);
            if (takesMarks) {
                isEmoji = isEmoji || IsEmoji(character);
                offset = next;
            }
        }
        ++(isEmoji ? count.Emoji : count.NonEmoji);
    }
    return count;
}

}
