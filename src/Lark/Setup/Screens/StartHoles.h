#pragma once

#include <functional>
#include <string_view>
#include <utility>

#include "Lark/Game/Model/GameEvent.h"

// Choosing the hole on which a round or a group begins.
namespace Lark::Setup::StartHoles {

std::pair<int, int> Range(Game::EventRoundPtr const& round); // The first and the last; 1 and 18 without a round.

// Opens a wheel of that range.
void Pick(
    Game::EventRoundPtr const& round, int current, std::string_view descriptionTerm, std::function<void(int)> onPicked);

void SetForAll(Game::GameEvent& game, Game::EventRound& round, int hole); // The round and all its groups.

void GoOn(); // After a change: the current group's first hole without a score becomes the current one.

}
