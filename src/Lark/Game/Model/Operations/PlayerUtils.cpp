/*
 * Takes the id for a team's first, where an empty status is enough, and for a player's only when
 * no undeleted team has it; a player needs a team for the round and a valid place without a
 * status.
 */
#include "Lark/Game/Model/Operations/PlayerUtils.h"

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"

namespace Lark::Game::PlayerUtils {

bool IsEligibleForScoring(GameEvent const& game, EventRound const* round, int64_t playerId)
{
    auto const team = game.GetTeamById(playerId);
    if (team && !team->IsDeleted())
        return team->Status.empty();
    if (!round || !PlayedGroups::GetTeam(game, round->Id(), playerId))
        return false;
    auto const group = game.GetGroupByUserId(round->Id(), playerId);
    auto const entry = group ? group->GetPlayer(playerId) : PlayerRef();
    return entry.IsValid() && entry.Status.empty();
}

}
