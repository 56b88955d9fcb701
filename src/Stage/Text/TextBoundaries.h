#pragma once

#include <string_view>
#include <utility>

// Where a caret may stand in a UTF-8 text. Positions are byte offsets; the results stay inside the text.
namespace Lark::Stage::TextBoundaries {

// User-perceived characters: a flag, an accented letter or a family of four is one.
int PreviousCharacter(std::string_view text, int position);
int NextCharacter(std::string_view text, int position);

// The start of the word before the position, and the end of the one after it.
int PreviousWord(std::string_view text, int position);
int NextWord(std::string_view text, int position);
// The range of the word at the position, or of the word that ends there; otherwise of the character there.
std::pair<int, int> WordAt(std::string_view text, int position);

// Lengths and indices outside the stage count UTF-16 code units.
int ToUnits(std::string_view text, int position);
int FromUnits(std::string_view text, int units); // An index inside a surrogate pair maps to the pair's start.

}
