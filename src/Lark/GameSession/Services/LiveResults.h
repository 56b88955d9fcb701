#pragma once

#include <cstdint>
#include <memory>

#include "Core/Event.h"
#include "Core/Latest.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Base/Services.h"
#include "Lark/Game/Model/GameEvent.h"

namespace Lark::GameSession {

class GameService;

// Brings what others score in the current game, while one of its pages is open. It asks only for what is new, so a large
// field costs no more than a small one.
class LiveResults final : public IAppService {
public:
    explicit LiveResults(GameService& games) : _games(games) {}

    // While the result is kept, a page of the current game is open: it gets the results now and every 30 seconds.
    Subscription Follow();

    Task<ErrorPtr> Refresh();

private:
    Task<> FollowPages();

    GameService& _games;
    Event<> _pages; // Never raised: its subscriptions are the open pages.
    std::weak_ptr<Game::GameEvent> _game; // Whose results are known up to this change.
    int64_t _change = 0;
    Latest _following;
    Latest _fetching;
};

}
