#pragma once

#include <string>
#include <string_view>

// Searching for names, whatever keyboard they are typed on.
namespace Lark::Text {

// In small letters and without accents: "Åsa Sørby" is "asa sorby".
std::string Fold(std::string_view text);
bool IsFoundBy(std::string_view text, std::string_view search); // Blanks around the search don't count.

}
