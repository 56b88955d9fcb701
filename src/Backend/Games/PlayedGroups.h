#pragma once

#include <set>

#include "Backend/Games/Games.h"

// What is over stays as it was played: a group of an event that has finished keeps its players with their teams, sides,
// handicaps and tees, whatever becomes of them in the event afterwards. Until then the organiser can rearrange it, but who
// leaves the event, or their team, after a score plays that round as before.
namespace Lark::Backend {

// Whether the game is a tournament, or a round of a Red-vs-Blue event.
inline bool IsOfEvent(Game const& game) { return game.ParentId != 0 || !Text(game.Record, "TournamentType").empty(); }

// Of all rounds. A score of a team's one ball counts too.
std::set<int64_t> FindPlayedGroups(Database& database, Game const& game);
std::set<int64_t> FindFinishedGroups(Database& database, Game const& game); // Those that nobody changes any more.

// Whether the golfer, or a team of theirs, has a score in the game.
bool HasScored(Database& database, Game const& game, int64_t userId);

// Puts back what `changed`, the game's next record, takes from played groups. A player who is removed from the event
// stays in those groups with the mark "HasLeft", and a place names its "TeamId" once the player has another team.
// The groups of a removed round are gone. Returns whether all groups of a round have been put back.
bool KeepPlayedGroups(Database& database, Game const& game, JsonObject& changed);

}
