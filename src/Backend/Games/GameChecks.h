#pragma once

#include <array>
#include <string_view>

#include "Backend/Games/Games.h"

// What a client may write into a game. Each check throws a Refusal.
namespace Lark::Backend {

// The lists of a game whose items get their ids from the server.
inline constexpr std::array<std::string_view, 4> NumberedLists{"Rounds", "Groups", "Teams", "SuperTeams"};

// Notes that the id belongs to that list of the game: to one of NumberedLists, or to "Players".
void AddGamePart(Database& database, int64_t gameId, std::string_view list, int64_t id);
bool HasPart(Database& database, int64_t gameId, std::string_view list, int64_t id);

// Checks that clients can read what one has sent.
void CheckShape(JsonObject const& record);

// Checks the record that is to replace the game's.
void CheckGame(Request const& request, Game const& game, JsonObject const& record);

// Whether the player or team is in the game, or was: a phone may not know yet that another has removed them.
bool IsCompetitor(Database& database, Game const& game, int64_t competitorId);
void CheckCompetitor(Database& database, Game const& game, int64_t competitorId);

// Whether the player, or somebody of the team, plays in the group.
bool IsInGroup(Game const& game, Json const& group, int64_t competitorId);

// In an organiser's game players keep the scores of their own groups, and change nothing else. Whoever keeps scores
// without playing, by the join code, may do so for any group.
bool MayScore(Game const& game, int64_t callerId, int64_t roundId, int64_t competitorId);

// In a tournament or an event, players end the round of their own group only.
bool MayEndRound(Game const& game, Json const& group, int64_t callerId);

// Checks a score or a contest result.
void CheckResult(Database& database, Game const& game, Json const& result, int64_t competitorId);

}
