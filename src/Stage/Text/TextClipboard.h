#pragma once

#include <string>

// The clipboard for text fields. Uses the window's; without a window the text stays inside the process.
namespace Lark::Stage::TextClipboard {

bool HasText(); // Without reading it, which phones report to their owner.
std::string Get();
void Set(std::string const& text);

}
