#pragma once

#include <map>
#include <string>
#include <string_view>

// The query part of web addresses.
namespace Lark::QueryUtils {

std::string_view RemoveQuery(std::string_view url);
// Whether both point at the same picture, say: signatures in the query change.
bool CompareUrlWithoutQuery(std::string_view left, std::string_view right);

// Names and values as they stand, nothing decoded. Takes a whole address or its query.
std::map<std::string, std::string> ParseQuery(std::string_view text);
// "?a=1&b=2" with everything encoded; empty for no values.
std::string CreateQuery(std::map<std::string, std::string> const& values);
std::string UrlEncode(std::string_view text, std::string_view alsoPlain = {}); // Leaves those characters as they are.

}
