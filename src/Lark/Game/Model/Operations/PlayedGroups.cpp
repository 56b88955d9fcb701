/*
 * Tells from a game's played scores and the team ids in group places who plays for which team, and
 * which places must stay as they are. A TeamId in the place itself wins, and 0 means that the
 * player's current team counts. KeepTeam therefore writes the current team into the places that
 * KeepsPlace protects, so that a later change of team doesn't alter them. HasScores is the common
 * test behind IsPlayed, IsOver and KeepsPlace.
 */
#include "Lark/Game/Model/Operations/PlayedGroups.h"

#include <algorithm>
#include <set>

#include "Lark/Game/Model/Operations/GameTimeUtils.h"

namespace Lark::Game::PlayedGroups {

static bool HasScores(GameEvent const& game, RoundGroup const& group, auto const& isMeant)
{
    if (game.GetGameEventType() != GameEventType::UserTournament)
        return false;
    return std::ranges::any_of(game.PlayedHoles, [&](HoleScorePtr const& score) {
        return score->RoundId == group.RoundId() && score->IsPlayed()
            && std::ranges::any_of(group.Players, [&](PlayerRef const& place) {
                   // A score can be stored under the id of the team instead of the player's, and
                   // then it counts for each of its members in the group.
                   return isMeant(place) && (place.UserId == score->UserId || GetTeamId(game, place) == score->UserId);
               });
    });
}

bool IsPlayed(GameEvent const& game, RoundGroup const& group)
{
    return HasScores(game, group, [](PlayerRef const&) { return true; });
}

bool IsOver(GameEvent const& game, RoundGroup const& group)
{
    auto const round = game.GetRoundById(group.RoundId());
    // Being closed or forgotten isn't enough: without a single played score the group isn't over.
    bool const hasEnded = group.Status == RoundGroupStatus::Closed
        || (round && (round->IsCompleted == true || GameTimeUtils::IsForgotten(*round)));
    return hasEnded && IsPlayed(game, group);
}

bool KeepsPlace(GameEvent const& game, RoundGroup const& group, int64_t userId)
{
    // In a group that is over everybody keeps their place, even without a score. Before that it
    // takes a score of their own or of their team.
    return group.HasPlayer(userId) && (IsOver(game, group) || HasScores(game, group, [userId](PlayerRef const& place) {
        return place.UserId == userId;
    }));
}

int64_t GetTeamId(GameEvent const& game, PlayerRef const& place)
{
    if (place.TeamId != 0)
        return place.TeamId;
    auto const player = game.GetPlayer(place.UserId, /*includeDeleted=*/true);
    return player ? player->Team.Id : 0;
}

TeamPtr GetTeam(GameEvent const& game, int64_t roundId, int64_t userId)
{
    auto const group = game.GetGroupByUserId(roundId, userId);
    int64_t const teamId = group ? group->GetPlayer(userId).TeamId : 0;
    return teamId != 0 ? game.GetTeamById(teamId) : game.GetTeamByUserId(userId);
}

std::vector<PlayerPtr> GetMembers(GameEvent const& game, int64_t roundId, int64_t teamId)
{
    std::set<int64_t> userIds;
    for (auto const& group : game.GetGroups(roundId)) {
        for (auto const& place : group->Players) {
            if (GetTeamId(game, place) == teamId)
                userIds.insert(place.UserId);
        }
    }
    auto members = game.GetPlayers();
    std::erase_if(members, [&](PlayerPtr const& player) { return !userIds.contains(player->UserId); });
    // When none of the places leads to a listed player, today's members are given.
    return members.empty() ? game.GetPlayersByTeamId(teamId) : members;
}

void KeepTeam(GameEvent& game, Player const& player)
{
    for (auto const& group : game.Groups) {
        for (auto& place : group->Players) {
            // A team that is already written stays, so a second change of team doesn't replace the
            // one played for.
            if (place.UserId != player.UserId || place.TeamId != 0 || !KeepsPlace(game, *group, place.UserId))
                continue;
            place.TeamId = player.Team.Id;
            place.TeamOrder = player.Team.Order;
        }
    }
}

bool HasPlayed(GameEvent const& game, int64_t teamId)
{
    // Reads TeamId as written, without the fallback of GetTeamId, so places that still rely on the
    // current team don't count.
    return std::ranges::any_of(game.Groups, [teamId](RoundGroupPtr const& group) {
        return std::ranges::find(group->Players, teamId, &PlayerRef::TeamId) != group->Players.end();
    });
}

std::vector<PlayerPtr> StillIn(std::vector<PlayerPtr> players)
{
    std::erase_if(players, [](PlayerPtr const& player) { return player->HasLeft; });
    return players;
}

bool HasLeft(GameEvent const& game, int64_t userId)
{
    auto const player = game.GetPlayer(userId);
    return player && player->HasLeft;
}

}
