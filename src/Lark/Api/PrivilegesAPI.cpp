/*
 * Finds privileges by name, in a plain list or in a UserPrivilegeSet, and fetches the sets of
 * users from the server. Fetched sets are kept by user id in s_cache, which ResetAll empties.
 */
#include "Lark/Api/PrivilegesAPI.h"

#include <algorithm>

#include "Core/Log.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Base/PerUser.h"

namespace Lark::Api {

// A later privilege replaces an earlier one of the same name here, while Get on the plain list
// returns the first.
UserPrivilegeSet::UserPrivilegeSet(std::vector<PrivilegeObject> const& privileges)
{
    for (auto const& privilege : privileges)
        _data.insert_or_assign(privilege.Name, privilege);
}

PrivilegeObject const* UserPrivilegeSet::Lookup(std::string_view name) const
{
    auto const found = _data.find(name);
    return found == _data.end() ? nullptr : &found->second;
}

namespace PrivilegesAPI {

namespace {

PerUser<std::map<int64_t, UserPrivilegeSet>> s_cache;

}

PrivilegeObject const* Get(std::vector<PrivilegeObject> const& privileges, std::string_view name)
{
    auto const found = std::find_if(privileges.begin(), privileges.end(),
        [name](PrivilegeObject const& privilege) { return privilege.Name == name; });
    return found == privileges.end() ? nullptr : &*found;
}

bool Has(std::vector<PrivilegeObject> const& privileges, std::string_view name)
{
    return Get(privileges, name) != nullptr;
}

Task<Result<UserPrivilegeSet>> FetchUserPrivilegeSet(int64_t userId, bool force)
{
    // Held across the wait below, so the answer goes into the same cache that was searched.
    auto const cache = s_cache.Hold();
    if (auto const found = cache->find(userId); found != cache->end() && !force)
        co_return found->second;
    auto const privileges = co_await APIRequest::Get("user/" + std::to_string(userId) + "/privileges", 2)
                                .Do<std::vector<PrivilegeObject>>();
    // Leaves before the insert: after a failed forced fetch the older set stays in the cache,
    // though this caller gets an empty one.
    if (privileges.HasError())
        co_return UserPrivilegeSet();
    UserPrivilegeSet const set(privileges.Value());
    cache->insert_or_assign(userId, set);
    co_return set;
}

void ResetAll()
{
    Log::Info("PrivilegesAPI::ResetAll");
    s_cache.Reset();
}

}

}
