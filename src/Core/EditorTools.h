// Stand-ins for dialogs and input of a development tool. Here the dialog only writes to the log, and nothing is pressed.
#pragma once

#include <string_view>

namespace Lark {

namespace EditorDialog {

void Ok(std::string_view title, std::string_view message = {}, std::string_view button = "ok");

}

namespace EditorInput {

constexpr bool GetKey(int) { return false; }
constexpr bool GetKeyDown(int) { return false; }
constexpr bool GetKeyUp(int) { return false; }
constexpr bool GetMouseButton(int) { return false; }
constexpr bool GetMouseButtonDown(int) { return false; }
constexpr bool GetMouseButtonUp(int) { return false; }

}

}
