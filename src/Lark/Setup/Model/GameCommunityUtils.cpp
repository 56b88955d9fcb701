/*
 * Filters a list of users down to those who can be picked as players, and orders it unless it
 * comes from a search.
 */
#include "Lark/Setup/Model/GameCommunityUtils.h"

#include <algorithm>

#include "Core/Collation.h"

namespace Lark::Setup::GameCommunityUtils {

using namespace Api;

bool IsValidPrivileges(UserObject const* user)
{
    return !user || user->GetUserType() == UserType::Ordinary || user->GetUserType() == UserType::Special;
}

std::vector<UserObjectPtr> BuildPlayerListFromCommunity(std::vector<UserObjectPtr> const* list, bool isSearch)
{
    if (!list)
        return {};
    auto users = *list;
    std::erase_if(users, [&](UserObjectPtr const& user) {
        // Null is ruled out first, because IsValidPrivileges accepts it.
        return !user || user->IsDeleted() || !IsValidPrivileges(user.get()) || (!isSearch && !user->IsFriend);
    });
    if (!isSearch) {
        std::ranges::stable_sort(users, Collation(), &UserObject::FullName);
        // Being stable, it keeps the order by name within the favourites and within the rest.
        std::ranges::stable_partition(users, &UserObject::IsFavorite);
    }
    return users;
}

}
