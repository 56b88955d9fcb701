#include "Lark/GameSession/Services/GameScoringUtils.h"

#include <algorithm>

#include "Lark/Base/Services.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Operations/HoleLookups.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/PlayerUtils.h"
#include "Lark/GameSession/Model/ScoringUnits.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/SignedInUser.h"

namespace Lark::GameSession {

using namespace Game;

namespace {

std::vector<int64_t> GetEligibleUnits(GameEvent const& game, EventRound const& round, RoundGroup const& group)
{
    auto ids = GetScoringUnits(game, group);
    std::erase_if(ids, [&](int64_t id) { return !PlayerUtils::IsEligibleForScoring(game, &round, id); });
    return ids;
}

bool AreTeamMates(GameEvent const& game, int64_t roundId, int64_t userId, int64_t playerId)
{
    auto const team = PlayedGroups::GetTeam(game, roundId, userId);
    return team && team == PlayedGroups::GetTeam(game, roundId, playerId);
}

}

bool GameScoringUtils::IsScoringStarted(GameEventPtr const& game)
{
    return game && std::ranges::any_of(game->Rounds, [&](auto const& round) { return IsScoringStarted(game, round); });
}

bool GameScoringUtils::IsScoringStarted(GameEventPtr const& game, EventRoundPtr const& round)
{
    auto const isOfRound = [&](auto const& score) { return score->RoundId == round->Id() && score->IsPlayed(); };
    return game && round && std::ranges::any_of(game->PlayedHoles, isOfRound);
}

bool GameScoringUtils::IsAnyScoresEnteredForGroup(GameEventPtr const& game, RoundGroupPtr const& group)
{
    auto const hasScores = [&](int64_t id) { return IsAnyScoresEnteredForPlayer(game, id, group->RoundId()); };
    return game && group && std::ranges::any_of(GetScoringUnits(*game, *group), hasScores);
}

bool GameScoringUtils::IsAnyScoresEnteredForPlayer(GameEventPtr const& game, int64_t playerId, int64_t roundId)
{
    return game && !game->GetHoleScoresByUserId(roundId, playerId).empty();
}

bool GameScoringUtils::IsHoleScoresEnteredForGroup(GameEventPtr const& game, int64_t groupId)
{
    auto const group = game ? game->GetGroupById(groupId) : nullptr;
    auto const round = group ? game->GetRoundById(group->RoundId()) : nullptr;
    auto const isComplete = [&](int64_t id) { return GetHolesWithoutScore(*game, *round, id).empty(); };
    return round && std::ranges::all_of(GetEligibleUnits(*game, *round, *group), isComplete);
}

bool GameScoringUtils::IsHoleScoresEnteredForPlayer(GameEventPtr const& game, int64_t playerId, int64_t roundId)
{
    auto const round = game ? game->GetRoundById(roundId) : nullptr;
    return round && GetHolesWithoutScore(*game, *round, playerId).empty();
}

bool GameScoringUtils::IsFirstHoleToBeEnteredForGroup(
    GameEventPtr const& game, RoundGroupPtr const& group, int holeNumber)
{
    auto const stored = game && group ? game->GetGroupById(group->Id()) : nullptr;
    if (!stored)
        return false;
    size_t count = 0;
    for (auto const& score : HoleScoreExtensions::IsPlayed(game->PlayedHoles)) {
        if (score->HoleNumber != holeNumber)
            return false;
        count += score->RoundId == stored->RoundId();
    }
    return count == stored->GetPlayers().size();
}

int GameScoringUtils::GetFirstHoleWithoutScore(
    GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group)
{
    if (!round)
        return 1;
    if (!game || !group)
        return round->StartHole();

    auto const service = Services::Get<GameService>();
    auto const config = service ? service->RoundConfigStore.Get(round->Id()) : RoundConfig();
    std::vector<int> holes;
    for (auto const id : GetEligibleUnits(*game, *round, *group)) {
        if (std::ranges::count(config.NotEditablePlayers, id) == 0)
            std::ranges::copy(GetHolesWithoutScore(*game, *round, id), std::back_inserter(holes));
    }
    auto const orderOfPlay = [&](int hole) { return std::pair(hole < group->StartHole(), hole); };
    return holes.empty() ? group->StartHole() : std::ranges::min(holes, {}, orderOfPlay);
}

int GameScoringUtils::GetAdvance(EventRoundPtr const& round, int64_t userId, int holeNumber)
{
    return round && round->PrimaryConfig.UseHandicaps ? GameEngineBridge::GetAdvance(userId, holeNumber) : 0;
}

bool GameScoringUtils::IsHiddenHole(int64_t playerId, int holeNumber)
{
    auto const& game = *GameManager::Current();
    auto const round = GameManager::CurrentRound();
    if (!round || round->GenericConfig.HideFinalHoles == 0)
        return false;
    auto const userId = Shell::SignedInUserId();
    if (playerId == userId || AreTeamMates(game, round->Id(), userId, playerId))
        return false;
    auto const group = game.GetGroupByUserId(round->Id(), playerId);
    if (!group || group == game.GetGroupByUserId(round->Id(), userId))
        return false;
    auto const score = HoleResultExtensions::FindResult(game.PlayedHoles, round->Id(), playerId, holeNumber);
    return score && score->IsPlayed()
        && HolesTypeExtensions::IsHidden(
            round->HolesType(), holeNumber, group->StartHole(), round->GenericConfig.HideFinalHoles);
}

int PlayerExtensions::PlayingHcpPrimary(PlayerRef const& player)
{
    return GameEngineBridge::GetPlayingHcpForPlayer(
        player.UserId, float(player.Hcp), player.TeeboxId, /*isPrimary=*/true);
}

int PlayerExtensions::PlayingHcpSecondary(PlayerRef const& player)
{
    return GameEngineBridge::GetPlayingHcpForPlayer(
        player.UserId, float(player.Hcp), player.TeeboxId, /*isPrimary=*/false);
}

}
