/*
 * Gets rankings from the server and makes the web address of a game. Both kinds of ranking go
 * through Fetch, which turns the server's array into a shared list. The community's is asked for
 * each time and the last one is remembered, while those of challenges come from a cache with the
 * request's path as the key.
 */
#include "Lark/GameSession/Services/LeaderboardsAPI.h"

#include <fmt/format.h>

#include "Core/QueryUtils.h"
#include "Core/Text.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Storage/Cache.h"

namespace Lark::GameSession::LeaderboardsAPI {

using Api::APIRequest;

namespace {

constexpr char URLForViewCode[] = "https://live.corvel.example";
constexpr int CommunityLimit = 100;

struct State {
    LeaderboardList Community;
    // A reported round or challenge outdates a list before its time is up, as either may change
    // the ranking.
    Storage::Cache<LeaderboardListPtr> Challenges{
        {.ExpirationTime = TimeSpan::FromSeconds(30), .OutdatedBy = {Happening::Round, Happening::Challenge}}};
};

PerUser<State> s_state;

Task<Result<LeaderboardListPtr>> Fetch(Api::RequestWrapper request)
{
    auto const answer = co_await request.Do<std::vector<Leaderboard>>();
    if (answer.HasError())
        co_return answer.Error();
    co_return std::make_shared<LeaderboardList>(answer.Value().begin(), answer.Value().end());
}

}

Task<Result<LeaderboardListPtr>> ForCommunityByUserId(int64_t userId)
{
    // Held before the wait, so that an answer after a sign-out goes into the former user's state,
    // not the next one's.
    auto const state = s_state.Hold();
    auto const path = fmt::format("user/{}/community/leaderboards", userId);
    auto const list = co_await Fetch(APIRequest::Get(path, 2).SetQuery("limit", CommunityLimit));
    if (!list.HasError())
        state->Community = *list.Value();
    co_return list;
}

LeaderboardList const& CommunityLeaderboard() { return s_state->Community; }

Task<Result<LeaderboardListPtr>> ForChallengeById(std::string const& challengeId, bool force)
{
    if (Text::IsBlank(challengeId))
        return Task<Result<LeaderboardListPtr>>::FromValue(Error::InvalidParameters());
    // Encoded because an id such as "a/b" would otherwise add a segment to the path.
    auto const path = fmt::format("challenge/{}/leaderboards", QueryUtils::UrlEncode(challengeId));
    return s_state->Challenges.Get(path, [&] { return Fetch(APIRequest::Get(path, 2)); }, force);
}

std::string GetUrlForViewCode(std::string_view viewCode)
{
    return Text::IsBlank(viewCode) ? "" : fmt::format("{}/{}", URLForViewCode, QueryUtils::UrlEncode(viewCode));
}

}
