#pragma once

#include <string>

// The text that people carry from one field, or one application, to another. The window's; without one it stays in
// the program.
namespace Lark::Stage::TextClipboard {

std::string Get();
void Set(std::string const& text);

}
