#pragma once

namespace Lark::Game {
class EventRound;
}

// What score entry asks about the formats of a round, which may be none.
namespace Lark::Setup::GameFormatUtils {

bool IsRudev(Game::EventRound const* round);
int GetRudevCount(Game::EventRound const* round); // The lives that each player has.
bool IsSkins(Game::EventRound const* round);

}
