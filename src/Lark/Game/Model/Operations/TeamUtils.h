#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Error.h"
#include "Lark/Game/Model/Team.h"

namespace Lark::Game {

class SuperGameEvent;

// Operations on all teams of a game. Positions in a team run from 1 to 40; 0 takes the first free one.
namespace TeamUtils {

inline constexpr std::string_view TeamName = "TEAM";
inline constexpr std::string_view MatchName = "MATCH";
inline constexpr std::string_view PairName = "PAIR";

// Ids from this value on are team ids; lower ones are user ids.
inline constexpr int64_t MagicTeamIDCutOff = 100'000'000;

inline bool IsTeamId(int64_t playerId) { return playerId >= MagicTeamIDCutOff; }

bool HasPlayers(GameEvent const& game, int64_t teamId);
// Of its own ball. They belong to those who played them, so others who come together are a new team.
bool HasScores(GameEvent const& game, int64_t teamId);
std::vector<RoundGroupPtr> GetTeamGroupsByRoundId(
    GameEvent const& game, int64_t teamId, int64_t roundId, bool includeDeleted = false);

// Whether the round's players meet one by one: in its primary format, or beside one in which all play for themselves.
// Each of its teams is then a match.
bool HasSingles(EventRound const& round);

// "TEAM 3": the word for the format, and the first number that is free.
std::string GenerateTeamName(
    GameEvent const& game, EventRound const& round, std::vector<TeamPtr> const& teams, bool isMultiround);
int GetFirstFreeNumber(GameEvent const& game, std::vector<TeamPtr> const& teams, bool isMultiround);
// Sets the name; a blank text gives the default name. False if the name didn't change.
bool TrySetTeamName(
    TeamPtr const& team, std::string const& value, std::string& newName, std::string const& defaultName);

void AddPlayerToTeam(GameEvent& game, int64_t teamId, int64_t userId, int order);
void AddPlayerToTeam(SuperGameEvent& game, int64_t teamId, PlayerPtr const& player, int order, bool ignoreEvent);
int GetFirstFreeOrderNumber(GameEvent const& game, int64_t teamId);
int GetFirstFreeOrderNumber(SuperGameEvent const& game, int64_t teamId);
// A team that nobody is left in is marked as deleted, unless it is retained.
void RemovePlayerFromTeam(GameEvent& game, int64_t userId, bool retainEmptyTeam);
void RemovePlayerFromTeam(SuperGameEvent& game, int64_t userId, bool retainEmptyTeam, bool ignoreEvent);

// An empty team without scores that can be used in the group, a deleted one too.
TeamPtr GetFirstFreeTeam(GameEvent& game, int64_t groupId);
void RemoveOrphanTeams(GameEvent& game, bool ignoreEvents); // Those without players and groups.

// Whether teams must be made again when one of the round's formats is replaced.
bool ShouldResetTeams(EventRound const& round, bool isPrimary, int64_t formatId);

}

}
