/*
 * A button that starts a refresh of the current tournament's handicaps and reports the error that
 * comes back, if there is one. The click handler starts the loading animation and leaves Refresh()
 * to run on its own, so it returns before the handicaps have arrived.
 */
#include "Core/TaskUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Screens/Round/RoundSettingsToggles.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

namespace GameManager = GameSession::GameManager;

// Fetches the handicaps of all players of the current tournament again: UI/Tournaments/Rounds/UpdateHandicaps.
class MultiroundUpdateHandicapsButton final : public Setup::UpdateHandicapsButton {
public:
    static MemberTable const& Members()
    {
        // No members of its own: the base class's table supplies what the template binds.
        static auto const table = MemberTable::Of<MultiroundUpdateHandicapsButton, UpdateHandicapsButton>({});
        return table;
    }

private:
    void OnClick_UpdateHandicaps() override
    {
        StartLoadingAnimation();
        TaskUtils::Forget(Refresh());
    }

    Task<> Refresh()
    {
        auto const error = co_await GameManager::RefreshHandicaps(GameManager::Current());
        Setup::ReportError(error, "MultiroundUpdateHandicapsButton", "OnClick_UpdateHandicaps");
    }
};

static auto const Registered =
    Stage::ComponentType::Add<MultiroundUpdateHandicapsButton>("MultiroundUpdateHandicapsButton");

}
