#pragma once

#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Tournaments {

// What a change of format costs an event that is under way.
struct FormatLosses {
    bool Groups = false;
    bool Scores = false;
};

// True at once if there are none. False if the user declines, or if a group that has finished doesn't fit the new format.
Task<bool> Confirm(Game::GameEventPtr const& game, FormatLosses losses);

}
