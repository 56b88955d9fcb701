#pragma once

namespace Lark::SearchConstants {

constexpr int SearchWaitTime = 100; // Milliseconds after the last keystroke until a search starts.
constexpr int SearchMinChars = 1; // Shorter texts aren't searched.

}
