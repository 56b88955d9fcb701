#pragma once

#include <optional>
#include <string>
#include <string_view>

// Strings are UTF-8, but the server's lengths, indices and limits are in UTF-16 code units, as in these functions: most
// characters count 1, emoji 2.
namespace Lark::Text {

int Length(std::string_view text);
// The first `length` units, or one less rather than half a character.
std::string_view Left(std::string_view text, int length);

std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);

// Per character, independent of the locale.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool ContainsIgnoringCase(std::string_view text, std::string_view part);

// Trims all Unicode white space.
std::string_view Trim(std::string_view text);
bool IsBlank(std::string_view text);

// A plain whole number: digits, a sign before them, white space around them.
std::optional<int> ParseInt(std::string_view text);

}
