#pragma once

#include <cstdint>

#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"

namespace Lark::GameSession {

class CurrentGame;
class GameSync;

// The edits of the current game that only its organiser may make. Each is sent at once, despite limiters. If a check
// fails nothing has changed; if the sending fails the edit stays on the device.
class GameOrganizer {
public:
    GameOrganizer(CurrentGame& current, GameSync& sync) : _current(current), _sync(sync) {}

    Task<ErrorPtr> ToggleCloseRound(int64_t roundId, bool close);
    Task<ErrorPtr> DeleteRound(int64_t roundId);
    Task<ErrorPtr> RemoveAllTeams();
    Task<ErrorPtr> RemoveAllGroups(Game::EventRoundPtr round);
    Task<ErrorPtr> RemoveAllTeamsAndGroups();

private:
    ErrorPtr CheckRoundEdit(int64_t roundId) const;
    ErrorPtr CheckGroupEdit() const;
    Task<ErrorPtr> Send();

    CurrentGame& _current;
    GameSync& _sync;
};

}
