#pragma once

namespace Lark {

// What requests write to the log. Answers and requests are written as information, so they need Info too.
enum class APILogging { None = 0, Info = 1, Error = 2, Response = 4, Request = 8 };

constexpr APILogging operator|(APILogging left, APILogging right) { return APILogging(int(left) | int(right)); }
constexpr bool HasFlag(APILogging flags, APILogging flag) { return (int(flags) & int(flag)) != 0; }

}
