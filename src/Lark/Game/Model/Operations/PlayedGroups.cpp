#include "Lark/Game/Model/Operations/PlayedGroups.h"

#include <algorithm>

namespace Lark::Game::PlayedGroups {

bool IsPlayed(GameEvent const& game, RoundGroup const& group)
{
    if (game.GetGameEventType() != GameEventType::UserTournament)
        return false;
    return std::ranges::any_of(game.PlayedHoles, [&](HoleScorePtr const& score) {
        return score->RoundId == group.RoundId() && score->IsPlayed()
            && std::ranges::any_of(group.Players, [&](PlayerRef const& place) {
                   return !place.IsDeleted
                       && (place.UserId == score->UserId || GetTeamId(game, place) == score->UserId);
               });
    });
}

int64_t GetTeamId(GameEvent const& game, PlayerRef const& place)
{
    if (place.TeamId != 0)
        return place.TeamId;
    auto const player = game.GetPlayer(place.UserId, /*includeDeleted=*/true);
    return player ? player->Team.Id : 0;
}

void KeepTeam(GameEvent& game, Player const& player)
{
    for (auto const& group : game.Groups) {
        for (auto& place : group->Players) {
            if (place.UserId != player.UserId || place.IsDeleted || place.TeamId != 0 || !IsPlayed(game, *group))
                continue;
            place.TeamId = player.Team.Id;
            place.TeamOrder = player.Team.Order;
        }
    }
}

std::vector<PlayerPtr> StillIn(std::vector<PlayerPtr> players)
{
    std::erase_if(players, [](PlayerPtr const& player) { return player->HasLeft; });
    return players;
}

}
