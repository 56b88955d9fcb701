/*
 * Builds the requests for lists of rounds and keeps one shared pager for each kind of list and
 * user. Ids go through OrSignedInUser before they enter a key or an endpoint, so 0 and the
 * signed-in user's own id lead to the same pager. Course and search pagers aren't stored, so
 * RemoveAll doesn't reach them.
 */
#include "Lark/Results/Services/UserRoundListsAPI.h"

#include "Core/Format.h"
#include "Lark/Api/Pager.h"
#include "Lark/Api/Session.h"

namespace Lark::Results {

namespace {

RoundPagerPtr MakePager(std::string endpoint, Api::RequestWrapper::Pairs query)
{
    // Two objects with the same RoundId count as one round, and a null matches only another null.
    auto const isSameRound = [](LegacyRoundPtr const& left, LegacyRoundPtr const& right) {
        return left && right ? left->RoundId == right->RoundId : left == right;
    };
    return std::make_shared<Api::Pager<LegacyRoundPtr>>(
        std::move(endpoint), /*pageSize=*/100, /*apiVersion=*/2, std::move(query), isSameRound);
}

}

RoundPagerPtr UserRoundListsAPI::GetPager(RoundPagerType type, int64_t userId, bool forceRefresh)
{
    // This refers to the entry in the map, so the assignment below stores the new pager. An
    // unknown key starts with an empty pointer.
    auto& pager = (*_pagers)[{type, OrSignedInUser(userId)}];
    if (!pager || forceRefresh)
        pager = CreateSearchPager(type, userId, /*filter=*/{});
    return pager;
}

std::vector<LegacyRoundPtr> UserRoundListsAPI::GetPagerDataNoFetch(RoundPagerType type, int64_t userId)
{
    // A lookup with [] would leave an empty pointer in the map, which the next line and RemoveAll
    // would then dereference.
    auto const pager = _pagers->find({type, OrSignedInUser(userId)});
    return pager == _pagers->end() ? std::vector<LegacyRoundPtr>() : pager->second->Data();
}

void UserRoundListsAPI::RemoveAll(int64_t userId, std::function<bool(LegacyRoundPtr const&)> const& isGone)
{
    for (auto const& [key, pager] : *_pagers) {
        if (key.second == OrSignedInUser(userId))
            pager->RemoveAll(isGone);
    }
}

RoundPagerPtr UserRoundListsAPI::GetCoursePager(int64_t userId, int64_t courseId) const
{
    return MakePager(Format::Text("user/{0}/course/{1}/rounds", OrSignedInUser(userId), courseId), {});
}

RoundPagerPtr UserRoundListsAPI::CreateSearchPager(RoundPagerType type, int64_t userId, std::string const& filter) const
{
    Api::RequestWrapper::Pairs query;
    // All sends neither flag.
    if (type != RoundPagerType::All)
        query.emplace_back(type == RoundPagerType::Hcp ? "hcpOnly" : "simulationOnly", true);
    if (!filter.empty())
        query.emplace_back("filter", filter);
    return MakePager(Format::Text("user/{0}/rounds", OrSignedInUser(userId)), std::move(query));
}

int64_t UserRoundListsAPI::OrSignedInUser(int64_t userId) const
{
    return userId == 0 ? _session.Data().UserId : userId;
}

}
