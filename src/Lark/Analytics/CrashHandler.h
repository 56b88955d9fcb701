#pragma once

#include <string>
#include <string_view>

// Writes into the developer's log why the program has ended when it crashes, and in which state it was.
namespace Lark::Analytics::CrashHandler {

void Install(std::string const& logPath); // The first time counts.
void Uninstall();
void SetState(std::string_view state);

}
