#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Core/DateTime.h"
#include "Core/Event.h"
#include "Core/Handle.h"
#include "Lark/Api/Model/RoundActivity.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Storage/Cache.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::Shell {
class FocusManager;
}

namespace Lark::Social {

using RoundActivities = std::shared_ptr<std::vector<Api::RoundActivity> const>;

// The friends who are on the course now, followed by those who have just finished. The list is kept for two minutes. An
// older one is fetched again when the application returns to the foreground, and an outdated one with the network.
class ActivityService final : public IAppService, public Trackable {
public:
    ActivityService(Api::ISession& session, Shell::FocusManager& focusManager);

    Task<Result<RoundActivities>> SyncCommunityActivity(bool forceRefresh = false);
    RoundActivities GetActiveUsers() { return _state->Latest; } // However old. Null before the first answer.
    bool IsOutdated() { return _state->IsOutdated; } // The server couldn't be reached for a newer one.
    std::string ExplainTime(); // "As of 8:40", for an outdated list.

    Event<std::vector<Api::RoundActivity> const&> OnRoundActivityChanged; // After every fetch, also when it failed.

private:
    struct State {
        Storage::Cache<RoundActivities> Lists{{.ExpirationTime = TimeSpan::FromMinutes(2),
            .ReturnsExpired = false,
            .OutdatedBy = {Happening::Round, Happening::Relationship}}};
        RoundActivities Latest;
        DateTime LatestTime; // Local.
        bool IsOutdated = false;
    };

    Task<Result<RoundActivities>> Fetch();

    Api::ISession& _session;
    PerUser<State> _state;
    Subscription _focus;
    Subscription _back;
};

}
