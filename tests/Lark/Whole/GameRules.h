#pragma once

#include <set>
#include <string>

namespace Lark::Game {
class GameEvent;
}

namespace Lark::Testing::GameRules {

using Faults = std::set<std::string>; // A sentence for each.

// What must hold in every game at any time, on a phone and on the server: GameInvariants, and that no id stands twice,
// references resolve, groups fit their format, and scores are for holes of the course.
Faults FindFaults(Game::GameEvent const& game);

// Everything that golfers see of a game, a line for each thing, in an order that doesn't depend on the phone.
std::set<std::string> Describe(Game::GameEvent const& game);

// The scores of `game`, unsent ones apart, that `other` lacks or has with other values.
Faults FindScoresMissingIn(Game::GameEvent const& other, Game::GameEvent const& game);

}
