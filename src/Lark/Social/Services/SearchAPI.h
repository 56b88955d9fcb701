/*
 * Declares the search for golfers, with a cache of answers for each user. SearchUser may ask the
 * server, while SearchUserNoFetch only looks at what earlier searches have left.
 */
#pragma once

#include <string>
#include <string_view>

#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Social/Model/CommunityList.h"
#include "Lark/Storage/Cache.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::Social {

// The number becomes the end of the cache key, so two types must not share one.
enum class UserSearchType { All = 0, FriendsOnly = 1, NonFriends = 2 };

// Finds golfers by name. Answers are kept for five minutes.
class SearchAPI final : public IAppService {
public:
    explicit SearchAPI(Api::ISession& session) : _session(session) {}

    // Among all golfers, friends come first.
    Task<Result<CommunityListPtr>> SearchUser(std::string_view query, UserSearchType type);
    CommunityListPtr SearchUserNoFetch(std::string_view query, bool failExpired, UserSearchType type); // Or null.
    void Clear() { _state.Reset(); }

private:
    struct State {
        Storage::Cache<CommunityListPtr> Searches{
            {.ExpirationTime = TimeSpan::FromMinutes(5), .ReturnsExpired = false}};
    };

    // Kept by reference, so the session must outlive this service.
    Api::ISession& _session;
    PerUser<State> _state;
};

}
