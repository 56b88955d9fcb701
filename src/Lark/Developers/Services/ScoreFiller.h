#pragma once

#include <cstdint>

namespace Lark::Game {
class EventRound;
class GameEvent;
}

// Plays a round for testers: every hole that nobody has played yet gets a score.
namespace Lark::Developers::ScoreFiller {

void Fill(Game::GameEvent& game, Game::EventRound const& round);

}
