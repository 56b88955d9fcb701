#pragma once

#include <cstdint>
#include <vector>

#include "Lark/Game/Model/GameEvent.h"

// Putting a tournament's players and teams into the groups of a round. Whoever leaves a group has their tee and
// handicap remembered until Forget, and gets them again in the next group.
namespace Lark::Tournaments::GroupPlacing {

void Forget();

// ---- Individual formats

// From the pool or from a group of the round into the place. Whoever is there goes to where the player came from.
void PlacePlayer(Game::GameEvent& game, Game::EventRound const& round, Game::GroupPlacementData const& source,
    Game::GroupPlacementData const& target);
void MovePlayerBackToPool(Game::GameEvent& game, Game::GroupPlacementData const& place);
// The engine only scores players who have a team.
void EnsureTeams(Game::GameEvent& game, Game::EventRoundPtr const& round);

// ---- Team formats

std::vector<Game::TeamPtr> GetTeams(Game::GameEvent const& game, Game::RoundGroup const& group); // As they stand in it.
// As PlacePlayer. Nothing changes if the group has no room.
void PlaceTeam(Game::GameEvent& game, Game::EventRound const& round, Game::GroupPlacementData const& source,
    Game::GroupPlacementData const& target);
void MoveTeamBackToPool(Game::GameEvent& game, Game::GroupPlacementData const& place);
// In every round of a team format, the groups get the present players of their teams.
void AlignGroupsWithTeams(Game::GameEvent& game);

}
