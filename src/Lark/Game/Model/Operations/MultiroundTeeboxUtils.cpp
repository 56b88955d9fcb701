/*
 * Keeps notes of tees in two static maps, one by user for those moved alone and one by team, so
 * they outlive any single screen. Reading a note doesn't remove it: it stays until it is
 * overwritten or Clear empties both maps.
 */
#include "Lark/Game/Model/Operations/MultiroundTeeboxUtils.h"

#include <map>

#include "Core/IdExtensions.h"
#include "Core/Log.h"

namespace Lark::Game::MultiroundTeeboxUtils {

static std::map<int64_t, int64_t> s_players; // Tee by user id.
static std::map<int64_t, std::map<int64_t, int64_t>> s_teams; // The same for each team.

void UpdateTeeboxData(int64_t userId, int64_t teeboxId) { s_players[userId] = teeboxId; }

void UpdateTeamTeeboxData(
    int64_t teamId, std::vector<PlayerRef> const& groupPlayers, std::vector<PlayerPtr> const& teamPlayers)
{
    auto& team = s_teams[teamId];
    // Starts afresh, so that whoever no longer stands in the group leaves no old tee behind.
    team.clear();
    for (auto const& entry : groupPlayers) {
        if (UIdExtensions::HasUser(teamPlayers, entry.UserId))
            team.emplace(entry.UserId, entry.TeeboxId);
    }
}

int64_t GetTeeboxId(int64_t playerId, int64_t teamId)
{
    // A team that was never noted gets an empty map here, and the answer is 0.
    auto const& players = teamId ? s_teams[teamId] : s_players;
    auto const player = players.find(playerId);
    return player == players.end() ? 0 : player->second;
}

void Clear()
{
    s_players.clear();
    s_teams.clear();
}

void ResetAll()
{
    Log::Info("MultiroundTeeboxUtils::ResetAll");
    Clear();
}

}
