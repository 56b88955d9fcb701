#pragma once

#include <cstdint>

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"

namespace Lark::GameSession {

// The rules by which a user only watches a round.
struct Spectating {
    Game::GameEvent const& Game;
    Game::EventRoundPtr Round; // May be null, like the group.
    Game::RoundGroupPtr Group;
    int64_t UserId = 0;
    Game::EventLoadType LoadedBy = Game::EventLoadType::None;
    bool IsForced = false;

    bool IsOutsider() const; // Came to watch and doesn't play, so has no group either.
    bool IsSpectator() const;
};

}
