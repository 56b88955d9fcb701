#pragma once

#include <string_view>

namespace Lark {

// Decides on each character that somebody types or pastes into the name of a person: returns the one to insert,
// capitals put right, or 0 to refuse it. `index` counts 16-bit units of the text so far.
char32_t FilterNameInput(std::string_view text, int index, char32_t character);

}
