#pragma once

#include <cstdint>
#include <vector>

#include "Lark/Api/Model/User.h"
#include "Lark/Social/Model/CommunityList.h"

namespace Lark::Chat::ConversationMemberUtils {

// Whom a golfer may add to a conversation: favourites first, then by name. Without a list the cached one counts.
std::vector<Api::UserObjectPtr> GetCommunityUsers(
    int64_t userId, Api::UserType type, Social::CommunityListPtr community = nullptr);

}
