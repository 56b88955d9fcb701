#pragma once

#include <string>
#include <string_view>

// On a crash, writes the reason and the application's state to the developer log.
namespace Lark::Analytics::CrashHandler {

void Install(std::string const& logPath); // Only the first call has an effect.
void Uninstall();
void SetState(std::string_view state);

}
