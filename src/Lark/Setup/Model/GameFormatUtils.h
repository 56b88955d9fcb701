#pragma once

namespace Lark::Game {
class EventRound;
}

// Queries about a round's formats, for score entry. The round may be null.
namespace Lark::Setup::GameFormatUtils {

bool IsRudev(Game::EventRound const* round);
int GetRudevCount(Game::EventRound const* round); // The lives that each player has.
bool IsSkins(Game::EventRound const* round);

}
