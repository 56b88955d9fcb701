#pragma once

#include <optional>
#include <string>
#include <string_view>

// Texts are UTF-8. The lengths, indices and limits that people and the server know count 16-bit units, as these
// functions do: most characters are 1, emoji are 2.
namespace Lark::Text {

int Length(std::string_view text);
// The first `length` units, or one less rather than half a character.
std::string_view Left(std::string_view text, int length);

std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);

// Character by character, the same in every language.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool ContainsIgnoringCase(std::string_view text, std::string_view part);

// White space is that of all scripts.
std::string_view Trim(std::string_view text);
bool IsBlank(std::string_view text);

// A plain whole number: digits, a sign before them, white space around them.
std::optional<int> ParseInt(std::string_view text);

}
