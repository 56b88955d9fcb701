#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Lark::StringExtensions {

// Parses leniently: "1,000", " (42) " for -42, "5-", "1e3". Returns the default for anything else.
int AsInt(std::string_view text, int defaultValue = 0);
int64_t AsLong(std::string_view text, int64_t defaultValue = 0);
float AsFloat(std::string_view text, float defaultValue = 0);
double AsDouble(std::string_view text, double defaultValue = 0);
// "true" and "false" in any letter case, 1 and 0.
bool AsBool(std::string_view text, bool defaultValue = false);

bool IsEmail(std::string_view text);

std::string ToLowerStr(bool value);
std::string UppercaseFirst(std::string_view text);
std::string ToCapitalize(std::string_view text); // Capitals at the start of sentences only.

// Lengths are in UTF-16 code units, see Text.h. The suffix doesn't count towards the maximum. A maximum of 0 keeps
// everything.
std::string Truncate(std::string_view text, int maxLength, std::string_view suffix = {});
std::string Secure(std::string_view text); // Replaces each character by an asterisk.
std::string ObfuscateNumbers(std::string_view text, std::string_view replacement = "****");

// Whether an entry passes a search box: an empty search keeps all, a blank text never passes.
bool ContainsOrValueNull(std::string_view text, std::string_view value);

// The edit distance (insertions, deletions, substitutions and swaps of neighbours), ignoring case. TooDistant above the
// threshold.
constexpr int TooDistant = INT32_MAX;
int DamerauLevenshteinDistance(std::string_view source, std::string_view target, int threshold);

// For the code verifier and challenge of a PKCE sign-in.
std::string CreateRandomString(); // 67 cryptographically random characters.
std::string EncodeSHA256(std::string_view text); // 32 bytes.
std::string ToURLSafeBase64(std::string_view bytes);

}
