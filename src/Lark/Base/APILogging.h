#pragma once

namespace Lark {

// Selects what requests log. Requests and responses are logged at the Info level, so that must be on too.
enum class APILogging { None = 0, Info = 1, Error = 2, Response = 4, Request = 8 };

constexpr APILogging operator|(APILogging left, APILogging right) { return APILogging(int(left) | int(right)); }
constexpr bool HasFlag(APILogging flags, APILogging flag) { return (int(flags) & int(flag)) != 0; }

}
