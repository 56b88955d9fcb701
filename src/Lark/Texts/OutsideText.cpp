#include "Lark/Texts/OutsideText.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include "Stage/Text/TextLayout.h"

namespace Lark::Texts {

namespace {

constexpr char16_t LeftToRightMark = 0x200E;
constexpr char16_t FirstStrongIsolate = 0x2068;
constexpr char16_t PopDirectionalIsolate = 0x2069;

bool IsBreakOrControl(UChar32 character)
{
    auto const type = u_charType(character);
    return type == U_CONTROL_CHAR || type == U_LINE_SEPARATOR || type == U_PARAGRAPH_SEPARATOR;
}

bool ReordersNeighbours(UChar32 character)
{
    auto const direction = u_charDirection(character);
    return direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC || direction == U_ARABIC_NUMBER;
}

}

std::string Outside(std::string_view text)
{
    auto const source = icu::UnicodeString::fromUTF8(text);
    icu::UnicodeString line;
    bool needsIsolation = false;
    for (int32_t at = 0; at < source.length(); at = source.moveIndex32(at, 1)) {
        auto const character = source.char32At(at);
        if (IsBreakOrControl(character)) {
            if (!line.endsWith(u" ", 1))
                line.append(u' ');
        } else if (!u_hasBinaryProperty(character, UCHAR_BIDI_CONTROL)) {
            line.append(character);
            needsIsolation |= ReordersNeighbours(character);
        }
    }
    // All languages of the application run from left to right, so other text needs no marks. The layout takes a
    // paragraph's direction from its first letter, even an isolated one: hence the mark in front.
    if (needsIsolation)
        line.insert(0, FirstStrongIsolate).insert(0, LeftToRightMark).append(PopDirectionalIsolate);
    std::string result;
    return Stage::RichText::Escape(line.toUTF8String(result));
}

}
