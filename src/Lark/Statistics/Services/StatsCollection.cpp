/*
 * Changes the collection settings in the user's record, passes them to the player in the current
 * game and then sends them to the server.
 */
#include "Lark/Statistics/Services/StatsCollection.h"

#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Base/Services.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Shell/CurrentUser.h"

namespace Lark::Statistics::StatsCollection {

using namespace GameSession;

Task<> Save(Settings settings)
{
    auto& user = Services::Need<Shell::CurrentUser>();
    for (auto const& [key, isOn] : settings) {
        // Changes the record without sending it, so that one patch after the loop covers all
        // settings.
        if (user.IsSettingEnabled({key}) != isOn)
            TaskUtils::Forget(user.SetSetting(key, isOn, /*patchUser=*/false));
    }
    // Done before the wait, so the game doesn't depend on how fast the server answers.
    ApplyToCurrentGame();
    (void)co_await user.TryPatchQuietly(); // It tells what the server refuses, and undoes it.
    if (GameManager::Current()->Id() == 0)
        co_return;
    if (auto const error = co_await GameManager::ForceRefreshCurrentGame())
        Analytics::LogError(error);
}

void ApplyToCurrentGame()
{
    auto const user = Services::Need<Shell::CurrentUser>().User();
    if (auto const player = user ? GameManager::Current()->GetPlayer(user->UserId) : nullptr) {
        player->SetStatsCollectionFlags(
            user->CollectStats, user->CollectPenaltyStats, user->CollectGreenMissStats, user->CollectPuttLengthStats);
    }
}

}
