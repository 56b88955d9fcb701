#pragma once

#include <string>
#include <vector>

#include "Core/Handle.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Statistics/Model/UserMilestone.h"
#include "Lark/Storage/Cache.h"

namespace Lark::Api {
class ISession;
class RequestWrapper;
}

namespace Lark::Statistics {

// The goals of the signed-in user. Those of anybody else are refused with Error::InvalidParameters.
class MilestoneAPI final : public IAppService, public Trackable {
public:
    explicit MilestoneAPI(Api::ISession& session) : _session(session) {}

    // Null when the user has none. Cached for five minutes. Each caller gets a copy, so a change that the server
    // refuses is seen by nobody else.
    Task<Result<UserMilestonePtr>> GetUserMilestone(int64_t userId, std::string type, bool forceRefresh = false);
    Task<Result<std::vector<UserMilestone>>> GetUserMilestones(int64_t userId);

    // Both return the goal as the server has stored it.
    Task<Result<UserMilestonePtr>> CreateUserMilestone(
        int64_t userId, std::string type, float startProgress, float customTargetValue);
    Task<Result<UserMilestonePtr>> UpdateUserMilestone(UserMilestone stone);

    Task<ErrorPtr> DeleteUserMilestone(UserMilestone stone);

private:
    struct State {
        Storage::Cache<UserMilestonePtr> Goals{
            {.ExpirationTime = TimeSpan::FromMinutes(5), .ReturnsExpired = false, .OutdatedBy = {Happening::Goal}}};
    };

    ErrorPtr Check(int64_t userId, bool areParametersValid = true) const;
    Task<Result<UserMilestonePtr>> Save(Api::RequestWrapper request, std::string key);

    Api::ISession& _session;
    PerUser<State> _state;
};

}
