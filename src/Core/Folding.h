#pragma once

#include <string>
#include <string_view>
#include <vector>

// Searching for names, whatever keyboard they are typed on.
namespace Lark::Text {

// In small letters and without accents: "Åsa Sørby" is "asa sorby".
std::string Fold(std::string_view text);
std::vector<std::string> SearchWords(std::string_view search); // Folded.
bool IsFoundBy(std::string_view text, std::string_view search); // It has each word of the search, in any order.

}
