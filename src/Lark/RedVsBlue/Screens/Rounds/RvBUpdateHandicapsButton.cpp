/*
 * A button that asks RvBService to refresh the handicaps of the current event, and then reloads
 * the current game if it is a round of that event. Both steps share one error, which is reported
 * at the end.
 */
#include "Core/TaskUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Setup/Screens/Round/RoundSettingsToggles.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::RedVsBlue {

namespace GameManager = GameSession::GameManager;

// Fetches the handicaps of all players of the event again: UI/RedVsBlue/Rounds/UpdateHandicaps.
class RvBUpdateHandicapsButton final : public Setup::UpdateHandicapsButton {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<RvBUpdateHandicapsButton, UpdateHandicapsButton>({});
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
        auto& events = Services::Need<GameSession::GameService>().RvBService;
        // The event is kept across the wait, so the check below compares with the one that was
        // refreshed, even if another has become current.
        auto const event = events.CurrentSuperGameEvent();
        auto const refreshed = co_await events.RefreshHandicaps(event);
        auto error = refreshed.HasError() ? refreshed.Error() : nullptr;
        // Read after the wait, since the current game may have changed meanwhile. A game outside
        // this event is left alone.
        auto const game = GameManager::Current();
        if (!error && game->GetGameEventType() == Game::GameEventType::RedsVsBlue && game->Parent.Id == event->Id())
            error = co_await GameManager::ForceRefreshCurrentGame();
        Setup::ReportError(error, "RvBUpdateHandicapsButton", "OnClick_UpdateHandicaps");
    }
};

static auto const Registered = Stage::ComponentType::Add<RvBUpdateHandicapsButton>("RvBUpdateHandicapsButton");

}
