#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "Core/Event.h"
#include "Lark/Base/Happenings.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Results/Model/LegacyRoundObject.h"

namespace Lark::Api {
class ISession;
template<typename T>
class Pager;
}

namespace Lark::Results {

enum class RoundPagerType { All = 0, Hcp = 1, Simulator = 2 };

using RoundPagerPtr = std::shared_ptr<Api::Pager<LegacyRoundPtr>>;

// Pagers over the rounds of a user, newest first. None has fetched anything when it is made, and after a
// Happening::Round new ones are made. The user id 0 stands for the signed-in user.
class UserRoundListsAPI {
public:
    explicit UserRoundListsAPI(Api::ISession& session) : _session(session) {}

    // The pager that all screens share. A refresh puts a new one in its place; whoever holds the old one can go on.
    RoundPagerPtr GetPager(RoundPagerType type, int64_t userId, bool forceRefresh = false);
    void Refresh(RoundPagerType type, int64_t userId) { GetPager(type, userId, /*forceRefresh=*/true); }
    std::vector<LegacyRoundPtr> GetPagerDataNoFetch(RoundPagerType type, int64_t userId); // What has been loaded.
    void RemoveAll(int64_t userId, std::function<bool(LegacyRoundPtr const&)> const& isGone); // From all those lists.

    // These are the caller's own.
    RoundPagerPtr GetCoursePager(int64_t userId, int64_t courseId) const;
    RoundPagerPtr CreateSearchPager(RoundPagerType type, int64_t userId, std::string const& filter) const;

    void Clear() { _pagers.Reset(); }

private:
    int64_t OrSignedInUser(int64_t userId) const;

    Api::ISession& _session;
    PerUser<std::map<std::pair<RoundPagerType, int64_t>, RoundPagerPtr>> _pagers;
    Subscription _happenings = Happenings::Listen({Happening::Round}, [this] { Clear(); });
};

}
