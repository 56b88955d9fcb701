#pragma once

#include <cstdint>

#include "Lark/Game/Model/GameEvent.h"

// The four slots of a Red-vs-Blue group, and putting players into them. Whoever leaves a group has their tee
// remembered.
namespace Lark::RedVsBlue::MatchPlacing {

bool IsSingles(Game::EventRound const& round);
int64_t GetSide(Game::EventRound const& round, int slot); // Whose slot it is.
Game::PlayerRef GetEntry(Game::RoundGroup const& group, int slot); // Not valid while it is free.
// Whether somebody in the group has no opponent while this slot stays free.
bool IsPlayerRequired(Game::EventRound const& round, Game::RoundGroup const& group, int slot);

// From the pool or from a group into the place. Whoever is there goes to where the player came from.
void PlacePlayer(
    Game::GameEvent& game, Game::EventRoundPtr const& round, int64_t userId, Game::GroupPlacementData const& target);
void MoveBackToPool(Game::GameEvent& game, Game::EventRound const& round, int64_t userId);

}
