#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <variant>
#include <vector>

namespace Lark {

// A small value whose type is known at run time only: metadata of errors, constant arguments of handlers.
using Variant = std::variant<std::monostate, bool, int, int64_t, double, std::string>;

// Values by name, in the order in which the names were added.
using VariantMap = std::vector<std::pair<std::string, Variant>>;

// As people read it; nothing for no value.
std::string ToText(Variant const& value);

}
