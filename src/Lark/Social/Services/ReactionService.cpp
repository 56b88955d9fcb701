/*
 * Files reaction totals under text keys built from a round and a user, team or group. Changes go
 * through SendChange and reads through GetReactionsForKey; both store the server's totals in the
 * state kept for the user, where GetCached finds them. A failed request leaves the stored totals
 * alone. The pager functions use the same keys but touch no state.
 */
#include "Lark/Social/Services/ReactionService.h"

#include "Core/QueryUtils.h"
#include "Core/Text.h"
#include "Lark/Api/Session.h"

namespace Lark::Social {

using Api::APIRequest;
using QueryUtils::UrlEncode;

namespace {

constexpr int PageSize = 25;

// The prefix keeps equal ids of different kinds apart: in round 12, id 34 gives "r12u34" for a
// user, "r12t34" for a team and "r12rg34" for a group.
std::string CreateKey(int64_t roundId, char const* prefix, int64_t id)
{
    return "r" + std::to_string(roundId) + prefix + std::to_string(id);
}

std::string ReactionPath(std::string const& key, std::string const& type)
{
    return "user/me/reaction/" + UrlEncode(key) + "/" + UrlEncode(type);
}

}

std::string ReactionService::CreateRoundUserKey(int64_t roundId, int64_t userId)
{
    return CreateKey(roundId, "u", userId);
}
std::string ReactionService::CreateRoundTeamKey(int64_t roundId, int64_t teamId)
{
    return CreateKey(roundId, "t", teamId);
}
std::string ReactionService::CreateRoundGroupKey(int64_t roundId, int64_t groupId)
{
    return CreateKey(roundId, "rg", groupId);
}

// The path is built at once and SendChange copies the key, so the caller's strings need not
// outlive this call.
Task<Result<Aggregate>> ReactionService::PutReactionForKey(
    std::string const& key, std::string const& type, bool overrideCurrent)
{
    return SendChange(key, APIRequest::Put(ReactionPath(key, type), 3).SetQuery("override", overrideCurrent));
}

Task<Result<Aggregate>> ReactionService::DeleteReactionForKey(std::string const& key, std::string const& type)
{
    return SendChange(key, APIRequest::Delete(ReactionPath(key, type), 3));
}

Task<Result<Aggregate>> ReactionService::GetReactionsForKey(std::string key)
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    // Held across the wait, so that the totals go into the state that the request started with.
    auto const state = _state.Hold();
    auto const fetching =
        state->Guard.Fetch([path = "reactions/" + UrlEncode(key)] { return APIRequest::Get(path, 3).Do<Aggregate>(); });
    auto const totals = co_await fetching;
    if (!totals.HasError())
        state->Totals[key] = totals.Value();
    co_return totals;
}

std::optional<Aggregate> ReactionService::GetCached(std::string const& key) const
{
    auto const found = _state->Totals.find(key);
    return found == _state->Totals.end() ? std::nullopt : std::optional(found->second);
}

ReactorPagerPtr ReactionService::GetReactorPagerForRoundUser(int64_t roundId, int64_t userId, std::string const& type)
{
    return roundId < 1 || userId < 1 ? nullptr : GetReactorPagerForKey(CreateRoundUserKey(roundId, userId), type);
}

ReactorPagerPtr ReactionService::GetReactorPagerForRoundTeam(int64_t roundId, int64_t teamId, std::string const& type)
{
    return roundId < 1 || teamId < 1 ? nullptr : GetReactorPagerForKey(CreateRoundTeamKey(roundId, teamId), type);
}

ReactorPagerPtr ReactionService::GetReactorPagerForRoundGroup(int64_t roundId, int64_t groupId, std::string const& type)
{
    return roundId < 1 || groupId < 1 ? nullptr : GetReactorPagerForKey(CreateRoundGroupKey(roundId, groupId), type);
}

ReactorPagerPtr ReactionService::GetReactorPagerForKey(std::string const& key, std::string const& type)
{
    // A blank type leaves out the last segment, which asks for reactors of any type:
    // "reactors/r12u34" instead of "reactors/r12u34/" and the type.
    auto const path = "reactors/" + UrlEncode(key) + (Text::IsBlank(type) ? "" : "/" + UrlEncode(type));
    return std::make_shared<Api::Pager<Reactor>>(path, PageSize, /*apiVersion=*/3);
}

Task<Result<Aggregate>> ReactionService::SendChange(std::string key, Api::RequestWrapper request)
{
    auto const state = _state.Hold();
    auto const totals = co_await request.Do<Aggregate>();
    if (!totals.HasError()) {
        // The guard is the one that GetReactionsForKey fetches through, so it must hear of each
        // change that succeeded.
        state->Guard.OnChanged();
        state->Totals[key] = totals.Value();
    }
    co_return totals;
}

}
