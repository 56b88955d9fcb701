/*
 * Fetches users and their extra properties from the server and keeps them in one key-value store.
 * Reads look in the store first, unless a refresh is forced, and ask the server for what is
 * missing. New records pass through OnFetched, then go into the store, and only then are announced
 * through OnUserRefresh. Around a wait the code holds on to the current user, so that an answer
 * that arrives after a change of user isn't stored. Other requests, such as Patch, leave the store
 * alone, and their caller hands the answer to Take.
 */
#include "Lark/Api/UserAPI.h"

#include <algorithm>
#include <stdexcept>

#include "Core/QueryUtils.h"
#include "Core/Text.h"
#include "Lark/Api/APIRequest.h"

namespace Lark::Api {

namespace {

constexpr int Version = 2;

std::string UserKey(int64_t userId) { return "user_" + std::to_string(userId); }
// The extra properties have an entry of their own, user_42_extra beside user_42, so either can be
// stored or run out without the other.
std::string ExtraKey(int64_t userId) { return UserKey(userId) + "_extra"; }
std::string UserPath(int64_t userId, char const* rest = "") { return "user/" + std::to_string(userId) + rest; }

// One segment of a path. The marks that every address has stay as they are.
std::string EncodeSegment(std::string_view text) { return QueryUtils::UrlEncode(text, "@!$&'()*+,;=:"); }

// Wraps an error in a finished task, for methods that aren't coroutines and so can't co_return it.
template<typename T>
Task<Result<T>> Refuse(ErrorPtr error)
{
    return Task<Result<T>>::FromValue(std::move(error));
}

}

UserAPI::UserAPI(ISession& session, std::shared_ptr<Storage::KeyValueStore> store)
    : _session(session), _store(std::move(store))
{
    // Two instances would share the static event but not the guard, so one wouldn't hear of
    // changes made through the other.
    if (Services::Get<UserAPI>())
        throw std::logic_error("Multiple instances not supported");
}

// Static, so that listeners can subscribe without having the instance at hand. The event is
// created on first use.
Event<UserObjectPtr const&>& UserAPI::OnUserRefresh()
{
    static Event<UserObjectPtr const&> event;
    return event;
}

// Null means that the call may go on. The session is checked first, so without one even a bad id
// is answered with InvalidSession.
ErrorPtr UserAPI::ValidateSessionAndUserId(int64_t userId)
{
    if (!_session.Data().IsValid())
        return Error::InvalidSession();
    return userId > 0 ? nullptr : Error::InvalidParameters();
}

// The result isn't in the order of the ids: cached users come first, then fetched ones. Ids below
// 1 are dropped without an error as long as one good id remains.
Task<Result<std::vector<UserObjectPtr>>> UserAPI::GetByIDs(std::vector<int64_t> userIds, bool forceRefresh)
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    std::erase_if(userIds, [](int64_t id) { return id < 1; });
    if (userIds.empty())
        co_return Error::InvalidParameters();

    std::vector<UserObjectPtr> users;
    if (!forceRefresh) {
        // Moves cached users into the result and leaves the ids still to be fetched. Of 3, 7 and 9
        // with only 7 cached, users holds 7 and the server is asked for "3,9". A read error counts
        // as not cached.
        std::erase_if(userIds, [this, &users](int64_t id) {
            auto const cached = _store->Get<UserObjectPtr>(UserKey(id));
            if (cached.HasError() || !cached.Value().Data)
                return false;
            users.push_back(cached.Value().Data);
            return true;
        });
    }
    if (userIds.empty())
        co_return users;

    std::string ids;
    for (auto const id : userIds)
        ids.append(ids.empty() ? "" : ",").append(std::to_string(id));
    // Must be taken before the wait, since IsCurrent compares against the user of this moment.
    auto const owner = _user.Hold();
    auto const fetched = co_await _guard.Fetch(
        [ids] { return APIRequest::Get("users", Version).SetQuery("ids", ids).Do<std::vector<UserObjectPtr>>(); });
    if (!owner.IsCurrent())
        co_return users; // What one user has seen isn't kept for the next.
    std::vector<UserObjectPtr> refreshed;
    std::vector<Storage::KeyValueStore::Pair> pairs;
    for (auto const& user : fetched.Value()) {
        if (!user)
            continue;
        // Comes before the record is stored and announced, so that what the callback adds is in
        // the cache and reaches the listeners. The result holds the same object.
        if (OnFetched)
            OnFetched(*user);
        pairs.emplace_back(UserKey(user->UserId), user);
        refreshed.push_back(user);
        users.push_back(user);
    }
    _store->Set(std::move(pairs)); // Together, since each write waits for the disk.
    // Raised only once the whole batch is stored, so that a listener that reads the cache finds
    // all of the new records.
    for (auto const& user : refreshed)
        OnUserRefresh()(user);
    co_return users;
}

// A batch of one. Success can still come with a null pointer, so callers have to check the error
// and the pointer.
Task<Result<UserObjectPtr>> UserAPI::GetByID(int64_t userId, bool forceRefresh)
{
    if (auto const error = ValidateSessionAndUserId(userId))
        co_return error;
    auto const users = co_await GetByIDs({userId}, forceRefresh);
    if (users.HasError())
        co_return users.Error();
    co_return users.Value().empty() ? UserObjectPtr() : users.Value().front();
}

// Checks neither the session nor the id, and doesn't wait.
UserObjectPtr UserAPI::GetByIDNoFetch(int64_t userId)
{
    return _store ? _store->GetEvenIfExpired<UserObjectPtr>(UserKey(userId)).Value().Data : nullptr;
}

Task<Result<UserExtraProperties>> UserAPI::GetExtrasByID(int64_t userId, bool forceRefresh)
{
    // The cache is asked before the session is checked, so fresh properties are returned even
    // without a valid session. GetByIDs does it the other way round.
    if (!forceRefresh) {
        auto const cached = _store->Get<UserExtraProperties>(ExtraKey(userId));
        if (!cached.HasError() && cached.Value().HasData)
            co_return cached.Value().Data;
    }
    if (auto const error = ValidateSessionAndUserId(userId))
        co_return error;
    auto const owner = _user.Hold();
    auto const fetched = co_await APIRequest::Get(UserPath(userId, "/extra"), Version)
                             .SetTimeout(TimeSpan::FromSeconds(20))
                             .Do<UserExtraProperties>();
    // After a change of user the caller still gets the answer, but it isn't cached or announced.
    if (!fetched.HasError() && owner.IsCurrent())
        SetExtraPropsToCache(userId, fetched.Value());
    co_return fetched;
}

// An id below 1 gives empty properties as a success, while a real user without a cached entry
// gives an error.
Result<UserExtraProperties> UserAPI::GetExtrasByIDNoFetch(int64_t userId)
{
    if (userId < 1)
        return UserExtraProperties();
    auto const cached = _store->GetEvenIfExpired<UserExtraProperties>(ExtraKey(userId)).Value();
    return cached.HasData ? Result<UserExtraProperties>(cached.Data) : Error::IOErrorDataExpired();
}

Task<Result<UserObjectPtr>> UserAPI::GetByEmail(std::string email, std::string firstName)
{
    if (!_session.Data().IsValid())
        return Refuse<UserObjectPtr>(Error::InvalidSession());
    if (Text::IsBlank(email))
        return Refuse<UserObjectPtr>(Error::InvalidParameters());
    // The address is encoded as a single segment: a slash or question mark in it would otherwise
    // end the segment early. The user found isn't cached here.
    return APIRequest::Get("user/email:" + EncodeSegment(email), Version)
        .SetQuery("firstName", firstName)
        .Do<UserObjectPtr>();
}

Task<Result<Page<std::vector<UserEvent>>>> UserAPI::GetEventsByID(int64_t userId)
{
    if (auto const error = ValidateSessionAndUserId(userId))
        return Refuse<Page<std::vector<UserEvent>>>(error);
    return APIRequest::Get(UserPath(userId, "/events"), Version).DoPage<std::vector<UserEvent>>();
}

// Neither caches nor announces the answer. Until it is passed to Take, the rest of the application
// goes on seeing the old record.
Task<Result<UserObjectPtr>> UserAPI::Patch(int64_t userId, JsonValue changes)
{
    if (auto const error = ValidateSessionAndUserId(userId))
        return Refuse<UserObjectPtr>(error);
    return APIRequest::Patch(UserPath(userId), Version).SetBodyJSON(changes, /*logBody=*/false, {}).Do<UserObjectPtr>();
}

void UserAPI::Take(UserObjectPtr const& fetched)
{
    if (!fetched)
        return;
    // The guard hears of the change before the new record is stored. GetByIDs fetches through the
    // same guard.
    _guard.OnChanged();
    if (OnFetched)
        OnFetched(*fetched);
    _store->Set(UserKey(fetched->UserId), fetched);
    OnUserRefresh()(fetched);
}

// Only asks the server: the cached record and the session aren't touched here.
Task<ErrorPtr> UserAPI::Delete(int64_t userId)
{
    auto const error = ValidateSessionAndUserId(userId);
    return error ? Task<ErrorPtr>::FromValue(error) : APIRequest::Delete(UserPath(userId), Version).DoError();
}

Task<ErrorPtr> UserAPI::Consent(int64_t userId)
{
    auto const error = ValidateSessionAndUserId(userId);
    return error ? Task<ErrorPtr>::FromValue(error) : APIRequest::Post(UserPath(userId, "/consent"), Version).DoError();
}

// Unlike the other requests here it doesn't ask for a valid session.
Task<ErrorPtr> UserAPI::ValidateEmail(std::string email, bool strict)
{
    if (Text::IsBlank(email))
        return Task<ErrorPtr>::FromValue(Error::InvalidParameters());
    return APIRequest::Post("validateemail", Version).SetField("email", email).SetField("strict", strict).DoError();
}

// Listeners get the user's main record, not the properties, and have to read those themselves.
// They are stored first, so a listener finds the new ones.
void UserAPI::SetExtraPropsToCache(int64_t userId, UserExtraProperties const& properties)
{
    _store->Set(ExtraKey(userId), properties);
    OnUserRefresh()(GetByIDNoFetch(userId));
}

// Writes the cached record back under its own key, even if it had expired. Does nothing for an
// uncached user, and raises no event.
void UserAPI::UpdateLocalData(int64_t userId)
{
    _guard.OnChanged();
    if (auto const user = GetByIDNoFetch(userId))
        _store->Set(UserKey(userId), user);
}

void UserAPI::ModifyLocalExtraPropsCount(int64_t userId, int amount, ExtraPropType type)
{
    if (userId == 0)
        return;
    auto const cached = _store->Get<UserExtraProperties>(ExtraKey(userId)); // What is too old is fetched again.
    if (cached.HasError()) {
        cached.Error()->Log("UserAPI::ModifyLocalFriendCount: ");
        return;
    }
    auto properties = cached.Value().Data;
    // A reference into the local copy, so the new count is saved along with the other properties
    // below.
    auto& count = type == ExtraPropType::FollowingCount ? properties.FollowingCount
        : type == ExtraPropType::FollowersCount         ? properties.FollowersCount
                                                        : properties.FriendsCount;
    // With a count of 2, an amount of -3 gives 0 and not -1.
    count = std::max(count + amount, 0);
    SetExtraPropsToCache(userId, properties);
}

// Empties users and extra properties alike, as they share the store. Also runs through _user, when
// the signed-in user is to be forgotten.
void UserAPI::Clear() { _store->Clear(); }

}
