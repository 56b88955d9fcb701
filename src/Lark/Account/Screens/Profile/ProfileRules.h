#pragma once

#include <string>

#include "Lark/Api/Model/UserObject.h"

namespace Lark::Account::ProfileRules {

// Whether the signed-in user may see all of a profile: their own, a friend's, and that of a star or a business.
bool IsPublic(Api::UserObject const& user, Api::UserExtraProperties const& extras);

// "HCP 12.4 | Ternholm Golf Club | Sweden, Skåne", ready for a label.
std::string InfoLine(Api::UserObject const& user);

// Empty for a golfer who has chosen none; the drawn course shows then.
std::string CoverUrl(Api::UserObject const* user);

}
