#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/JsonValue.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Api/ServerResponse.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/AnswerGuard.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Storage/KeyValueStore.h"

namespace Lark::Api {

// Fetches, updates and caches users through the core API. The application has one.
class UserAPI final : public IAppService, public Trackable {
public:
    enum class ExtraPropType { FriendsCount = 0, FollowersCount = 1, FollowingCount = 2 };

    // Cached users are fresh until the store's expiry time.
    UserAPI(ISession& session, std::shared_ptr<Storage::KeyValueStore> store);

    // A user's record is new or has changed. Null if only the counts of an uncached user changed.
    static Event<UserObjectPtr const&>& OnUserRefresh();
    // Sees each record that comes from the server before anybody else, and may add what the server doesn't know yet.
    std::function<void(UserObject& user)> OnFetched;

    // Cached users come first. If the server can't be reached only they are returned, and GetByID yields null for an
    // uncached user.
    Task<Result<std::vector<UserObjectPtr>>> GetByIDs(std::vector<int64_t> userIds, bool forceRefresh = false);
    Task<Result<UserObjectPtr>> GetByID(int64_t userId, bool forceRefresh = false);
    UserObjectPtr GetByIDNoFetch(int64_t userId); // From the cache, however old; null if it isn't there.

    Task<Result<UserExtraProperties>> GetExtrasByID(int64_t userId, bool forceRefresh = false);
    Result<UserExtraProperties> GetExtrasByIDNoFetch(int64_t userId);

    // Guests may share an address, so their first name tells them apart.
    Task<Result<UserObjectPtr>> GetByEmail(std::string email, std::string firstName = {});
    Task<Result<Page<std::vector<UserEvent>>>> GetEventsByID(int64_t userId);

    // Sends some members of the record, and returns all of it as the server has it now. Pass that on to Take.
    Task<Result<UserObjectPtr>> Patch(int64_t userId, JsonValue changes);
    void Take(UserObjectPtr const& fetched); // In place of the cached record.
    Task<ErrorPtr> Delete(int64_t userId);
    Task<ErrorPtr> Consent(int64_t userId); // To the terms of use.
    Task<ErrorPtr> ValidateEmail(std::string email, bool strict); // An error means that the address can't be used.

    // Saves the in-memory record to the cache, so that changes to it survive a restart.
    void UpdateLocalData(int64_t userId);
    // Adjusts the cached counts after a friend was added or removed on this device. No count goes below 0.
    void ModifyLocalExtraPropsCount(int64_t userId, int amount, ExtraPropType type);
    void Clear();

private:
    ErrorPtr ValidateSessionAndUserId(int64_t userId);
    void SetExtraPropsToCache(int64_t userId, UserExtraProperties const& properties);

    ISession& _session;
    std::shared_ptr<Storage::KeyValueStore> _store;
    AnswerGuard _guard;
    PerUser<> _user{[this] { Clear(); }};
};

}
