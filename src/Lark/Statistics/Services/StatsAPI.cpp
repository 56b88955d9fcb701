/*
 * Fetches lists of statistics through one cache. The public functions differ only in the ids they
 * check, the cache key and the endpoint; Get tests session and ids and asks the cache, and Send
 * makes the request when the cache needs one. The lists are shared between callers, and so they
 * are const.
 */
#include "Lark/Statistics/Services/StatsAPI.h"

#include "Core/Format.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Lark/Storage/Cache.h"

namespace Lark::Statistics::StatsAPI {

using Api::APIRequest;

namespace {

struct State {
    Storage::Cache<StatsListPtr> Lists{
        {.ExpirationTime = TimeSpan::FromHours(1), .ReturnsExpired = false, .OutdatedBy = {Happening::Round}}};
};
PerUser<State> s_state;

// Also the start of the cache key of a user's statistics, on which InvalidateUserStats relies.
std::string UserEndpoint(int64_t userId) { return Format::Text("user/{0}/stats", userId); }

Fetch Send(Api::RequestWrapper request)
{
    auto const records = co_await request.Do<std::vector<StatsObject>>();
    if (records.HasError())
        co_return records.Error();
    co_return std::make_shared<StatsList const>(StatsList{records.Value()});
}

// With a filter text, the request goes to the version of the API that takes one.
Fetch Get(int64_t lowestId, std::string const& key, std::string const& endpoint, bool forceRefresh,
    std::string const& filter = {})
{
    // Tested before the cache is asked, so without a session even a cached list isn't given out.
    if (!Services::Need<Api::ISession>().Data().IsValid())
        return Fetch::FromValue(Error::InvalidSession());
    if (lowestId < 1)
        return Fetch::FromValue(Error::InvalidParameters());
    // Borrows the arguments of this call, so it must run before they go.
    auto const fetch = [&] {
        return Send(
            filter.empty() ? APIRequest::Get(endpoint, 2) : APIRequest::Get(endpoint, 3).SetQuery("all", filter));
    };
    return s_state->Lists.Get(key, fetch, forceRefresh);
}

}

Fetch FetchUserStatsById(int64_t userId, StatsFilter const& filter, bool forceRefresh)
{
    auto const endpoint = UserEndpoint(userId);
    auto const text = filter.ToFilterString();
    // The filter is part of the key: user 42 without one gets "user/42/stats[]".
    return Get(userId, endpoint + "[" + text + "]", endpoint, forceRefresh, text);
}

Fetch FetchRoundStatsById(int64_t userId, int64_t roundId, bool forceRefresh)
{
    // The smaller id stands for both in the check: user 42 with round 0 gives 0 and is refused.
    return Get(std::min(userId, roundId), Format::Text("round_{0}_{1}", userId, roundId),
        Format::Text("user/{0}/round/{1}/stats", userId, roundId), forceRefresh);
}

Fetch FetchCourseStatsById(int64_t userId, int64_t courseId, bool forceRefresh)
{
    return Get(std::min(userId, courseId), Format::Text("course_{0}_{1}", userId, courseId),
        Format::Text("user/{0}/course/{1}/stats", userId, courseId), forceRefresh);
}

Fetch FetchUserMonthlyStatsById(int64_t userId, bool forceRefresh)
{
    return Get(
        userId, Format::Text("monthly_{0}", userId), Format::Text("user/{0}/stats/monthly", userId), forceRefresh);
}

// Matches the part before the bracket. Keys such as "monthly_42" or "round_42_7" don't begin with
// it and stay cached.
void InvalidateUserStats(int64_t userId) { s_state->Lists.Remove(UserEndpoint(userId), /*exactMatch=*/false); }

void Clear() { s_state.Reset(); }

}
