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

// Checks the record that is to replace the game's.
void CheckGame(Request const& request, Game const& game, JsonObject const& record);

// Whether the player or team is in the game, or was: a phone may not know yet that another has removed them.
bool IsCompetitor(Database& database, Game const& game, int64_t competitorId);
void CheckCompetitor(Database& database, Game const& game, int64_t competitorId);

// Checks a score or a contest result.
void CheckResult(Database& database, Game const& game, Json const& result, int64_t competitorId);

}
