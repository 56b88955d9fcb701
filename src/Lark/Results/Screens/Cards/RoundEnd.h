#pragma once

#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"

// What follows the final cards.
namespace Lark::Results::RoundEnd {

// In the MemoryCache: the summary that opens now ends the round. Anything else that opens it, such as a link, only
// shows it.
inline constexpr char EndsRoundKey[] = "EndsRound";

// In the MemoryCache: the id of a round that its final cards end when they open, as if "End round" was tapped there.
inline constexpr char RoundToEndKey[] = "RoundToEnd";

bool IsIndividualCard(Game::EventRound const& round); // Individual stroke play or Stableford.

// Ends the current game. The golfer's own individual round of 18 holes leads to its summary, any other goes home.
Task<> EndGame(Game::RoundGroupPtr group);

}
