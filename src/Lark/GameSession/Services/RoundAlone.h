#pragma once

#include <vector>

#include "Lark/Game/Model/GameEvent.h"

namespace Lark::GameSession {

// The engine's boards rank a whole tournament. As long as this exists they rank one round, as the history does: the
// engine is told of no other.
class RoundAlone {
public:
    RoundAlone(Game::GameEvent& game, int64_t roundId);
    ~RoundAlone();
    RoundAlone(RoundAlone const&) = delete;
    RoundAlone& operator=(RoundAlone const&) = delete;

private:
    void Load() const;

    Game::GameEvent& _game;
    int64_t _roundId;
    std::vector<Game::PlayerRoundResult> _results;
};

}
