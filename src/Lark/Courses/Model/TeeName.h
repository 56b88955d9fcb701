#pragma once

#include <string>
#include <string_view>

namespace Lark::Courses {

// The usual colours are translated. Plain text.
std::string TeeName(std::string_view name);

}
