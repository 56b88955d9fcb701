#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "Core/DateTime.h"
#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Latest.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Base/Services.h"
#include "Lark/Game/Model/GameEvent.h"

namespace Lark::GameSession {

class GameService;

// Brings what others score in the current game, while one of its pages is open. It asks only for what is new, so a large
// field costs no more than a small one.
class LiveResults final : public IAppService, public Trackable {
public:
    explicit LiveResults(GameService& games);

    // While the result is kept, a page of the current game is open: it gets the results now and every 30 seconds. A page
    // of something else says how that is refreshed.
    Subscription Follow(std::function<Task<ErrorPtr>()> refresh = {});

    Task<ErrorPtr> Refresh();

    // While the server can't be reached, the shown results are those of that time, if it is known.
    bool IsCutOff() const { return _isCutOff; }
    std::optional<DateTime> LastAnswer() const { return _lastAnswer; }
    Event<> OnCutOffChanged;

private:
    Task<> FollowPages(std::function<Task<ErrorPtr>()> refresh);
    Task<ErrorPtr> Ask(Game::GameEventPtr game);
    void OnAnswer();
    void ShowCutOff(bool isCutOff);

    GameService& _games;
    Subscriptions _answers; // Those to the game's own requests bring results, too.
    Event<> _pages; // Never raised: its subscriptions are the open pages.
    std::weak_ptr<Game::GameEvent> _game; // The one that was asked for last.
    bool _isCutOff = false;
    std::optional<DateTime> _lastAnswer; // For that game, in local time.
    Latest _following;
    Latest _fetching;
};

}
