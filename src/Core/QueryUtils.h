#pragma once

#include <map>
#include <string>
#include <string_view>

// Query strings of URLs.
namespace Lark::QueryUtils {

std::string_view RemoveQuery(std::string_view url);
// Whether two URLs name the same resource, ignoring their queries (which may hold changing signatures).
bool CompareUrlWithoutQuery(std::string_view left, std::string_view right);

// Names and values are not decoded. Takes a whole URL or only its query.
std::map<std::string, std::string> ParseQuery(std::string_view text);
// "?a=1&b=2" with everything encoded; empty for no values.
std::string CreateQuery(std::map<std::string, std::string> const& values);
std::string UrlEncode(std::string_view text, std::string_view alsoPlain = {}); // Leaves those characters as they are.
std::string UrlDecode(std::string_view text); // A plus is a blank. A percent sign without two hex digits stays.

}
