#pragma once

#include <cstdint>
#include <string>
#include <variant>

namespace Lark {

// A small value whose type is known at run time only: metadata of errors, constant arguments of handlers.
using Variant = std::variant<std::monostate, bool, int, int64_t, double, std::string>;

}
