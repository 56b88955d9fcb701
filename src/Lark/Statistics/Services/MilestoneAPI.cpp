/*
 * Reads and changes the signed-in user's goals on the server and caches one goal for each type.
 * Each public method first asks Check, which refuses a missing session or another user's id before
 * any request is made. Creating and updating both end in Save, which announces the change and
 * caches the stored goal. What goes into the cache from Save and what comes out to callers are
 * separate copies.
 */
#include "Lark/Statistics/Services/MilestoneAPI.h"

#include "Core/Format.h"
#include "Core/Json.h"
#include "Core/Text.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/Happenings.h"
#include "Lark/Storage/Drafts.h"

namespace Lark::Statistics {

using Api::APIRequest;
namespace Drafts = Storage::Drafts;

namespace {

constexpr int ApiVersion = 3;

// The type is part of the key, since a user can have a goal of each: user 42 and type "Putts" give
// "user_milestone_42_Putts". Reading, saving and deleting must build the same key.
std::string GetKey(int64_t userId, std::string const& type)
{
    return Format::Text("user_milestone_{0}_{1}", userId, type);
}
std::string ListEndpoint(int64_t userId) { return Format::Text("user/{0}/milestones", userId); }
std::string ItemEndpoint(UserMilestone const& stone) { return Format::Text("usermilestone/{0}", stone.Id); }

UserMilestonePtr Copy(UserMilestone const& stone) { return std::make_shared<UserMilestone>(stone); }

// The server answers with a list, of which only the first goal counts. An empty list is a success
// with null, not an error. The type is taken by value because the coroutine outlives the call.
Task<Result<UserMilestonePtr>> FetchFirst(int64_t userId, std::string type)
{
    auto const stones = co_await APIRequest::Get(ListEndpoint(userId), ApiVersion)
                            .SetQuery("type", type)
                            .Do<std::vector<UserMilestone>>();
    if (stones.HasError())
        co_return stones.Error();
    co_return stones.Value().empty() ? UserMilestonePtr() : Copy(stones.Value().front());
}

}

Task<Result<UserMilestonePtr>> MilestoneAPI::GetUserMilestone(int64_t userId, std::string type, bool forceRefresh)
{
    if (auto const error = Check(userId))
        co_return error;
    auto const key = GetKey(userId, type);
    auto const fetch = _state->Goals.Get(key, [&] { return FetchFirst(userId, type); }, forceRefresh);
    auto const goal = co_await fetch;
    // An error or a null goal is passed on as it is, as there is nothing to copy.
    if (goal.HasError() || !goal.Value())
        co_return goal;
    co_return Copy(*goal.Value());
}

// Goes to the server each time, past the cache.
Task<Result<std::vector<UserMilestone>>> MilestoneAPI::GetUserMilestones(int64_t userId)
{
    if (auto const error = Check(userId))
        co_return error;
    co_return co_await APIRequest::Get(ListEndpoint(userId), ApiVersion).Do<std::vector<UserMilestone>>();
}

Task<Result<UserMilestonePtr>> MilestoneAPI::CreateUserMilestone(
    int64_t userId, std::string type, float startProgress, float customTargetValue)
{
    if (auto const error = Check(userId, /*areParametersValid=*/!Text::IsBlank(type)))
        co_return error;
    UserMilestone const stone{.UserId = userId, .StartProgress = startProgress, .CustomTargetValue = customTargetValue};
    // Captures copies, so the request can be built whenever Send calls it with a key. The type
    // isn't set in the body, so it travels in the query and also names the draft's place.
    auto const create = [=, this](std::string const& key) {
        return Save(
            APIRequest::Post(ListEndpoint(userId), ApiVersion).SetQuery("type", type).SetKey(key).SetBodyJSON(stone),
            GetKey(userId, type));
    };
    co_return co_await Drafts::Send(Drafts::PlaceOf("Goals/" + type), Json::Write(stone), create);
}

Task<Result<UserMilestonePtr>> MilestoneAPI::UpdateUserMilestone(UserMilestone stone)
{
    if (auto const error = Check(stone.UserId, stone.IsValid()))
        co_return error;
    co_return co_await Save(APIRequest::Put(ItemEndpoint(stone), ApiVersion).SetBodyJSON(stone),
        GetKey(stone.UserId, stone.Milestone.Type));
}

Task<ErrorPtr> MilestoneAPI::DeleteUserMilestone(UserMilestone stone)
{
    if (auto const error = Check(stone.UserId, stone.IsValid()))
        co_return error;
    // Taken before the wait, so the answer changes the state that was current when the request was
    // sent.
    auto const state = _state.Hold();
    auto const error = co_await APIRequest::Delete(ItemEndpoint(stone), ApiVersion).DoError();
    // A failed delete leaves the cached goal and the keys as they were, and nobody is notified.
    if (!error) {
        Drafts::RenewKeys();
        state->Goals.Remove(GetKey(stone.UserId, stone.Milestone.Type));
        Happenings::Report(Happening::Goal);
    }
    co_return error;
}

// Null means that the call may go on. The session is tested first, so a signed-out caller gets
// InvalidSession whatever the id. If user 42 is signed in, a call for 43 gets InvalidParameters.
ErrorPtr MilestoneAPI::Check(int64_t userId, bool areParametersValid) const
{
    if (!_session.Data().IsValid())
        return Error::InvalidSession();
    if (!areParametersValid || userId != _session.Data().UserId)
        return Error::InvalidParameters();
    return nullptr;
}

Task<Result<UserMilestonePtr>> MilestoneAPI::Save(Api::RequestWrapper request, std::string key)
{
    auto const state = _state.Hold();
    auto const stored = co_await request.Do<UserMilestone>();
    if (stored.HasError())
        co_return stored.Error();
    // Has to come before Put: this happening outdates the Goals cache, so reporting it afterwards
    // would outdate the fresh entry as well.
    Happenings::Report(Happening::Goal);
    state->Goals.Put(key, Copy(stored.Value()));
    co_return Copy(stored.Value());
}

}
