#pragma once

#include <cstdint>
#include <vector>

#include "Lark/Api/Model/User.h"
#include "Lark/Social/Model/CommunityList.h"

namespace Lark::Chat::ConversationMemberUtils {

// Whom a golfer may add to a conversation: favourites first, then by name. Without a list the cached one counts.
std::vector<Api::UserObjectPtr> GetCommunityUsers(
    int64_t userId, Api::UserType type, Social::CommunityListPtr community = nullptr);

// Those of the signed-in user whose name has the text in it, without golfers whom the user has blocked.
std::vector<Api::User> FindCandidates(std::string_view search);

bool IsBlocked(int64_t userId); // By the signed-in user.

}
