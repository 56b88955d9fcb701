#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Api/ServerResponse.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Storage/KeyValueStore.h"

namespace Lark::Api {

// Reads and writes the users of the core API, and keeps those it has seen. There is one.
class UserAPI final : public IAppService, public Trackable {
public:
    enum class ExtraPropType { FriendsCount = 0, FollowersCount = 1, FollowingCount = 2 };

    // Values of the store are fresh for as long as its expiry says.
    UserAPI(ISession& session, std::shared_ptr<Storage::KeyValueStore> store);
    ~UserAPI() override;

    // A user's record is new or has changed. None when only figures of an unknown user have.
    static Event<UserObjectPtr const&>& OnUserRefresh();
    // Whether the user's record has changes that the server's must not replace.
    std::function<bool(int64_t userId)> HasUnsentChanges;

    // The cached users first. When the server can't be asked there are no others; a single one is then none.
    Task<Result<std::vector<UserObjectPtr>>> GetByIDs(std::vector<int64_t> userIds, bool forceRefresh = false);
    Task<Result<UserObjectPtr>> GetByID(int64_t userId, bool forceRefresh = false);
    UserObjectPtr GetByIDNoFetch(int64_t userId); // However old, or none.

    Task<Result<UserExtraProperties>> GetExtrasByID(int64_t userId, bool forceRefresh = false);
    Result<UserExtraProperties> GetExtrasByIDNoFetch(int64_t userId);

    Task<Result<UserObjectPtr>> GetByEmail(std::string email);
    Task<Result<Page<std::vector<UserEvent>>>> GetEventsByID(int64_t userId);

    // Sends the whole record and returns it as the server has it now.
    Task<Result<UserObjectPtr>> Patch(UserObjectPtr user);
    Task<ErrorPtr> Delete(int64_t userId);
    Task<ErrorPtr> Consent(int64_t userId); // To the terms of use.
    Task<ErrorPtr> ValidateEmail(std::string email, bool strict); // An error means that the address won't do.

    // Keeps the record as it is in memory now, so that changes to it outlive the program.
    void UpdateLocalData(int64_t userId);
    // After a friend was made or lost here. No figure falls below 0.
    void ModifyLocalExtraPropsCount(int64_t userId, int amount, ExtraPropType type);
    void Clear();

private:
    ErrorPtr ValidateSessionAndUserId(int64_t userId);
    void SetToCache(UserObjectPtr const& user, bool replace);
    void SetExtraPropsToCache(int64_t userId, UserExtraProperties const& properties);

    ISession& _session;
    std::shared_ptr<Storage::KeyValueStore> _store;
    PerUser<> _user{[this] { Clear(); }};
};

}
