#pragma once

#include <string_view>

namespace Lark {

// Filters one character typed or pasted into a person's name: returns the character to insert, with its case corrected,
// or 0 to reject it. `index` is its position in UTF-16 code units.
char32_t FilterNameInput(std::string_view text, int index, char32_t character);

}
