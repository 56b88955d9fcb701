/*
 * Measures, cuts, converts and searches UTF-8 text by whole characters. Nearly everything goes
 * through ForEachCharacter, which decodes one character at a time and passes it on with the offset
 * behind it, so no function splits a byte sequence. Broken input doesn't fail: it is counted and
 * converted as U+FFFD. Functions that return a view point into the caller's text, which must
 * outlive the result.
 */
#include "Core/Text.h"

#include <charconv>

#include <unicode/uchar.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

namespace Lark::Text {

namespace {

// Calls `visit` with each character and the offset behind it, until it returns false. Broken bytes come as U+FFFD.
template<typename Visit>
void ForEachCharacter(std::string_view text, Visit&& visit)
{
    auto const* const bytes = text.data();
    // ICU's macros work with 32-bit offsets, so a text must stay below 2 GiB.
    auto const length = int32_t(text.size());
    for (int32_t offset = 0; offset < length;) {
        UChar32 character = 0;
        U8_NEXT_OR_FFFD(bytes, offset, length, character);
        if (!visit(character, offset))
            return;
    }
}

void Append(std::string& text, UChar32 character)
{
    if (character < 0x80) {
        text += char(character);
        return;
    }
    char bytes[U8_MAX_LENGTH];
    int32_t length = 0;
    // This macro checks neither the buffer nor the character. The buffer holds the longest
    // sequence, and the decoders above and in ToUtf8 replace what is invalid.
    U8_APPEND_UNSAFE(bytes, length, character);
    text.append(bytes, std::size_t(length));
}

// Maps one character to exactly one other, so "ß" stays as it is in upper case. The result may
// still differ from the text in bytes.
std::string Map(std::string_view text, UChar32 (*map)(UChar32))
{
    std::string mapped;
    mapped.reserve(text.size());
    ForEachCharacter(text, [&](UChar32 character, int32_t) {
        Append(mapped, map(character));
        return true;
    });
    return mapped;
}

}

int Length(std::string_view text)
{
    int length = 0;
    ForEachCharacter(text, [&](UChar32 character, int32_t) {
        length += U16_LENGTH(character);
        return true;
    });
    return length;
}

std::string_view Left(std::string_view text, int length)
{
    int32_t end = 0;
    ForEachCharacter(text, [&](UChar32 character, int32_t offset) {
        // For "a😀b" and 2 units, "a" leaves 1 and sets the end to 1; the emoji brings it to -1, so
        // the end stays and the walk stops with "a". A length of 0 or less gives an empty view.
        length -= U16_LENGTH(character);
        if (length >= 0)
            end = offset;
        return length > 0;
    });
    return text.substr(0, std::size_t(end));
}

std::u16string ToUtf16(std::string_view text)
{
    std::u16string converted;
    // Always enough: no character takes more UTF-16 units than UTF-8 bytes.
    converted.reserve(text.size());
    ForEachCharacter(text, [&](UChar32 character, int32_t) {
        if (U_IS_SUPPLEMENTARY(character))
            converted += {char16_t(U16_LEAD(character)), char16_t(U16_TRAIL(character))};
        else
            converted += char16_t(character);
        return true;
    });
    return converted;
}

std::string ToUtf8(std::u16string_view text)
{
    std::string converted;
    converted.reserve(text.size());
    for (std::size_t i = 0; i < text.size();) {
        UChar32 character = 0;
        // Moves `i` on by one or two units. Half a surrogate pair becomes U+FFFD.
        U16_NEXT_OR_FFFD(text.data(), i, text.size(), character);
        Append(converted, character);
    }
    return converted;
}

std::string ToLower(std::string_view text) { return Map(text, u_tolower); }
std::string ToUpper(std::string_view text) { return Map(text, u_toupper); }

bool ContainsIgnoringCase(std::string_view text, std::string_view part)
{
    return part.empty() || ToUpper(text).find(ToUpper(part)) != std::string::npos;
}

std::string_view Trim(std::string_view text)
{
    // `previous` is where the current character begins. In " a b " the "a" sets the start to 1 and
    // the "b" the end to 4, which leaves "a b". If all is white space, the start stays behind the
    // end and the result is empty.
    std::size_t start = text.size();
    std::size_t end = 0;
    std::size_t previous = 0;
    ForEachCharacter(text, [&](UChar32 character, int32_t offset) {
        if (!u_isUWhiteSpace(character)) {
            start = std::min(start, previous);
            end = std::size_t(offset);
        }
        previous = std::size_t(offset);
        return true;
    });
    return start < end ? text.substr(start, end - start) : std::string_view();
}

bool IsBlank(std::string_view text)
{
    bool isBlank = true;
    // The assignment is also the answer to the walk, which stops at the first visible character.
    // An empty text is blank.
    ForEachCharacter(text, [&](UChar32 character, int32_t) { return isBlank = u_isUWhiteSpace(character); });
    return isBlank;
}

std::optional<int> ParseInt(std::string_view text)
{
    text = Trim(text);
    // from_chars takes a minus but no plus. "+-5" keeps its plus and so fails, instead of being
    // read as -5.
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);
    int value = 0;
    auto const* const end = text.data() + text.size();
    auto const [parsed, error] = std::from_chars(text.data(), end, value);
    // Refuses an empty text, a number too large for int, and anything left behind the digits, as
    // in "12a".
    return error == std::errc() && parsed == end ? std::optional(value) : std::nullopt;
}

}
