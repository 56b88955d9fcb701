/*
 * Picks the users who may join a conversation out of a community list, by their relation to the
 * user and by account type. FindCandidates asks GetCommunityUsers for the signed-in user's list,
 * then only filters and converts it, so the order made there survives.
 */
#include "Lark/Chat/Services/ConversationMemberUtils.h"

#include <algorithm>

#include "Core/Collation.h"
#include "Core/CollectionExtensions.h"
#include "Core/Folding.h"
#include "Lark/Api/UserExtensions.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"

namespace Lark::Chat {

std::vector<Api::UserObjectPtr> ConversationMemberUtils::GetCommunityUsers(
    int64_t userId, Api::UserType type, Social::CommunityListPtr community)
{
    if (!community)
        community = Social::CommunityAPI::UserCommunityByIDNoFetch(userId);
    // Empty also when no list was given and none is cached; nothing is fetched here.
    if (!community)
        return {};
    std::vector<Api::UserObjectPtr> users;
    // Friends count for Ordinary and Special, followers for every type but Ordinary. So Special
    // gets both, Ordinary friends alone, and any other type followers alone.
    std::ranges::copy_if(*community, std::back_inserter(users), [type](Api::UserObjectPtr const& user) {
        bool const isFriend = user->IsFriend && (type == Api::UserType::Ordinary || type == Api::UserType::Special);
        return isFriend || (user->IsFollower && type != Api::UserType::Ordinary);
    });
    // By name first: moving the favourites ahead afterwards must keep this order within both
    // groups.
    std::ranges::stable_sort(users, Collation(), [](auto const& user) { return user->FullName(); });
    return CollectionExtensions::OrderByFlag(users, &Api::UserObject::IsFavorite, /*descending=*/true);
}

std::vector<Api::User> ConversationMemberUtils::FindCandidates(std::string_view search)
{
    auto const me = Shell::SignedInUser();
    if (!me)
        return {};
    std::vector<Api::User> users;
    for (auto const& user : GetCommunityUsers(me->UserId, me->GetUserType())) {
        if (!IsBlocked(user->UserId) && Text::IsFoundBy(user->FullName(), search))
            users.push_back(Api::UserExtensions::ConvertToUser(*user));
    }
    return users;
}

bool ConversationMemberUtils::IsBlocked(int64_t userId)
{
    auto const& blocks = Social::CommunityAPI::GetBlockedUsersCached();
    return std::ranges::count(blocks, userId, &Social::BlockedUser::TargetUserId) > 0;
}

}
