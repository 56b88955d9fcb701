#pragma once

#include <string_view>

#include "Core/Record.h"

namespace Lark::Api {

enum class Gender { unknown = 0, male = 1, female = 2, other = 3 };

// Who may add a user to a game.
enum class AddToGameAudiencePolicy { everyone = 0, friends = 1 };

enum class UserType { Ordinary = 0, Special = 1, Business = 2, SpecialBusiness = 3 };

EnumNames const& NamesOf(Gender);
EnumNames const& NamesOf(AddToGameAudiencePolicy);

namespace UserStatus {

inline constexpr std::string_view Blocked = "blocked";
inline constexpr std::string_view Inactive = "inactive";

}

}
