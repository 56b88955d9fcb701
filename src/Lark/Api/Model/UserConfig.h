/*
 * Defines the account types that follow from privileges, and two status texts.
 */
#pragma once

#include <string_view>

namespace Lark::Api {

enum class UserType { Ordinary = 0, Special = 1, Business = 2, SpecialBusiness = 3 };

namespace UserStatus {

inline constexpr std::string_view Blocked = "blocked";
inline constexpr std::string_view Inactive = "inactive";

}

}
