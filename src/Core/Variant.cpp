/*
 * Formats whichever type the variant holds through one generic visitor: true becomes "true", and 5
 * becomes "5".
 */
#include "Core/Variant.h"

#include <type_traits>

#include <fmt/format.h>

namespace Lark {

std::string ToText(Variant const& value)
{
    return std::visit(
        [](auto const& typed) -> std::string {
            if constexpr (std::is_same_v<std::remove_cvref_t<decltype(typed)>, std::monostate>)
                return {};
            else
                return fmt::format("{}", typed);
        },
        value);
}

}
