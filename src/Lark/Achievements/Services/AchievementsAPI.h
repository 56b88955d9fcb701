#pragma once

#include <cstdint>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Achievements/Model/Achievement.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Storage/Cache.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::Achievements {

// The achievements of any golfer, cached for five minutes. All callers share one list for each golfer, and fetching or
// collecting an achievement updates it in place.
class AchievementsAPI final : public IAppService, public Trackable {
public:
    // The switch of the whole feature in the remote configuration.
    static constexpr char AchievementsEnabledKey[] = "AchievementsEnabled";

    explicit AchievementsAPI(Api::ISession& session) : _session(session) {}

    Task<Result<UserAchievementsPtr>> GetUserAchievements(int64_t userId, bool forceRefresh = false);
    // From the cached list, however old, if that has the type.
    Task<Result<Achievement>> GetUserAchievement(AchievementType type, int64_t userId, bool forceRefresh = false);
    Task<Result<std::vector<Achievement>>> GetUncollectedAchievements(int64_t userId, bool forceRefresh = false);
    Task<Result<bool>> HasUncollected(int64_t userId, bool forceRefresh = false);

    // These return the achievements as the server now has them. After an error nothing has changed.
    Task<Result<std::vector<Achievement>>> CollectAchievements(std::vector<AchievementType> types, int64_t userId);
    Task<Result<Achievement>> CollectAchievement(Achievement achievement, int64_t userId);
    Event<> OnAchievementsUpdated; // Something was collected.

private:
    struct State {
        Storage::Cache<UserAchievementsPtr> ByUser{{.ExpirationTime = TimeSpan::FromMinutes(5),
            .ReturnsExpired = false,
            .OutdatedBy = {Happening::Round, Happening::Achievement}}};
    };

    Api::ISession& _session;
    PerUser<State> _state;
};

}
