#pragma once

#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"

// What follows the final cards.
namespace Lark::Results::RoundEnd {

bool IsIndividualCard(Game::EventRound const& round); // Individual stroke play or Stableford.

// Ends the current game. The golfer's own individual round of 18 holes or match leads to its summary, any other goes home.
Task<> EndGame(Game::RoundGroupPtr group);

}
