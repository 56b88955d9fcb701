#pragma once

#include "Backend/Games/Games.h"

// Who plays where in a tournament or a match of Red vs Blue, whose organiser may use several devices. Each golfer keeps one
// place and one team, and whoever makes way gets the next free place or is in the pool again.
namespace Lark::Backend {

inline constexpr int64_t PlacesInGroup = 4;

// How many players of a tournament make a team, or 1 if they aren't put into teams before these are put into groups.
int64_t TeamSizeIn(JsonObject const& game);

// Settles the teams and groups of a tournament that MergeGame joins.
void SettleTournament(Database& database, Game const& game, JsonObject const& base, JsonObject const& sent,
    JsonObject const& current, JsonObject& merged);

// Gives everybody who plays in a tournament a team, and each team its places in one group of a round. Groups that have begun,
// or play for former teams, stay as they are.
void SettlePlayers(Database& database, Game const& game, JsonObject const& sent, JsonObject& merged);

// Two phones may have changed the matches of a round at once. Of two players in one slot, the one stays whom the sender
// has put there, and each pair of slots gets a team of its own again. A match that one has made for the format that the
// other has changed loses whoever would play for the wrong side.
void SettleMatches(Database& database, int64_t gameId, JsonObject const& sent, JsonObject& merged, bool hasOtherFormat);

}
