#pragma once

#include <string>

#include "Lark/Api/Model/User.h"
#include "Lark/Api/Model/UserObject.h"

namespace Lark::Api::UserExtensions {

// Empty without a home club.
std::string GetHomeClubName(User const& user);

// The fields that both records have. The rest stays empty.
UserObjectPtr ConvertToUserObject(User const& user);
User ConvertToUser(UserObject const& userObject);

}
