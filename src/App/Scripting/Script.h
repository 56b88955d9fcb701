#pragma once

#include <string>

namespace Lark::App {

// Runs the steps of a file (docs/scripts.md), each phone in a process of its own. False at the first step that can't
// be done; the standard error stream gets the reason with file and line.
bool RunScript(std::string const& path);

}
