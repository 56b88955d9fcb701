#pragma once

#include <cstdint>
#include <vector>

#include "Lark/Game/Model/GameEvent.h"

// What is over in a tournament stays as it was played: a group that has finished keeps its players with their teams,
// handicaps and tees. Until then the organiser can rearrange it, but whoever leaves the event, or their team, after a
// score plays that round as before. The server holds this rule too.
namespace Lark::Game::PlayedGroups {

bool IsPlayed(GameEvent const& game, RoundGroup const& group); // False outside tournaments.
bool IsOver(GameEvent const& game, RoundGroup const& group); // It has been played, and nobody comes or goes any more.
// Also for who leaves the event. False outside tournaments.
bool KeepsPlace(GameEvent const& game, RoundGroup const& group, int64_t userId);

// The team for which the player of a place plays its round, or 0.
int64_t GetTeamId(GameEvent const& game, PlayerRef const& place);

// The team for which somebody plays a round, and who plays the round for a team: those of today only where nobody has a
// place in it yet.
TeamPtr GetTeam(GameEvent const& game, int64_t roundId, int64_t userId);
std::vector<PlayerPtr> GetMembers(GameEvent const& game, int64_t roundId, int64_t teamId);

// Call it before the player changes teams, so that the places that they keep have the former one.
void KeepTeam(GameEvent& game, Player const& player);

// Whether a former member has played for the team. Then it stays in the game, though nobody may be left in it.
bool HasPlayed(GameEvent const& game, int64_t teamId);

// Without those who have left the event after a round that they have played.
std::vector<PlayerPtr> StillIn(std::vector<PlayerPtr> players);

// Whoever has left plays on alone, and nobody waits for their scores. False for teams.
bool HasLeft(GameEvent const& game, int64_t userId);

}
