#include "Lark/GameSession/Model/ScoringUnits.h"

#include <algorithm>
#include <array>

#include "Lark/Game/Model/Operations/HoleLookups.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"

namespace Lark::GameSession {

using namespace Game;

std::vector<int64_t> GetScoringUnits(GameEvent const& game, RoundGroup const& group)
{
    std::vector<int64_t> ids;
    auto const round = game.GetRoundById(group.RoundId());
    if (round && Game::GameFormatSettings::IsCombinedTeamGame({round->PrimaryGame()})) {
        for (auto const& team : game.GetTeamsByGroupId(group.Id()))
            ids.push_back(team->Id);
    } else {
        for (auto const& player : group.GetPlayers())
            ids.push_back(player.UserId);
    }
    return ids;
}

int64_t GetScoringUnit(GameEvent const& game, EventRound const& round, int64_t userId)
{
    if (!Game::GameFormatSettings::IsCombinedTeamGame({round.PrimaryGame()}))
        return userId;
    auto const team = PlayedGroups::GetTeam(game, round.Id(), userId);
    return team ? team->Id : 0;
}

std::vector<int> GetHolesWithoutScore(GameEvent const& game, EventRound const& round, int64_t id)
{
    auto const scores = game.GetHoleScoresByUserId(round.Id(), id);
    std::vector<int> holes;
    for (int hole = 1; hole <= 18; ++hole) {
        if (HolesTypeExtensions::Includes(round.HolesType(), hole) && !IHoleExtensions::FindHole(scores, hole))
            holes.push_back(hole);
    }
    return holes;
}

bool IsDecidedByHand(GameEvent const& game, int64_t roundId, MatchplayData const& match)
{
    return std::ranges::any_of(std::array{match.LeftPlayerId, match.RightPlayerId}, [&](int64_t id) {
        auto const result =
            HoleResultExtensions::FindResult(game.PlayedHoles, roundId, id, HoleScore::MatchPlayEndHole);
        return result && (result->Strokes > 0 || result->Unplayed != UnplayedHole::No);
    });
}

}
