#include "Lark/GameSession/Services/GameScoringUtils.h"

#include <algorithm>
#include <utility>

#include "Lark/Base/Services.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Operations/HoleLookups.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/ScoreUtils.h"
#include "Lark/GameSession/Model/ScoringUnits.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/SignedInUser.h"

namespace Lark::GameSession {

using namespace Game;

namespace {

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
    auto const isOfPlayer = [&](auto const& score) {
        return score->RoundId == roundId && score->UserId == playerId && score->IsPlayed();
    };
    return game && std::ranges::any_of(game->PlayedHoles, isOfPlayer); // Also on holes that the round has lost.
}

bool GameScoringUtils::IsHoleScoresEnteredForGroup(GameEventPtr const& game, int64_t groupId)
{
    auto const group = game ? game->GetGroupById(groupId) : nullptr;
    auto const round = group ? game->GetRoundById(group->RoundId()) : nullptr;
    return round && GetGroupRound(game, round, group).IsComplete();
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
    auto const hasOnlyThis = [&](int64_t id) {
        auto const scores = game->GetHoleScoresByUserId(stored->RoundId(), id);
        return scores.size() == 1 && scores.front()->HoleNumber == holeNumber;
    };
    return stored && std::ranges::all_of(GetScoringUnits(*game, *stored), hasOnlyThis);
}

GroupRound GameScoringUtils::GetGroupRound(GameEventPtr game, EventRoundPtr round, RoundGroupPtr group)
{
    GroupRound result{std::move(game), std::move(round), std::move(group)};
    if (result.Round && GameFormatSettings::IsMatchPlayFormat({result.Round->PrimaryGame()})) {
        if (auto const board = GameEngineBridge::GetLeaderboard(/*primary=*/true))
            result.Board = board->MatchUps;
    }
    result.UserId = Shell::SignedInUserId();
    return result;
}

std::vector<OpenHole> GameScoringUtils::GetOpenHoles(
    GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group)
{
    auto const service = Services::Get<GameService>();
    if (!game || !round || !group)
        return {};
    auto const config = service ? service->RoundConfigStore.Get(round->Id()) : RoundConfig();
    return GetGroupRound(game, round, group).OpenHoles(config.NotEditablePlayers);
}

int GameScoringUtils::GetFirstHoleWithoutScore(
    GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group)
{
    if (!round)
        return 1;
    if (!game || !group)
        return round->StartHole();
    auto const holes = GetOpenHoles(game, round, group);
    return holes.empty() ? HolesTypeExtensions::Convert(round->HolesType(), std::max(group->StartHole(), 1))
                         : holes.front().Number;
}

int GameScoringUtils::GetAdvance(EventRoundPtr const& round, int64_t userId, int holeNumber)
{
    return round && round->PrimaryConfig.UseHandicaps ? GameEngineBridge::GetAdvance(userId, holeNumber) : 0;
}

bool GameScoringUtils::IsHiddenHole(int64_t playerId, int holeNumber)
{
    auto const& game = *GameManager::Current();
    auto const round = GameManager::CurrentRound();
    int const hidden = round ? Game::ScoreUtils::CountHiddenHoles(*round) : 0;
    if (hidden == 0)
        return false;
    auto const userId = Shell::SignedInUserId();
    if (playerId == userId || AreTeamMates(game, round->Id(), userId, playerId))
        return false;
    auto const group = game.GetGroupByUserId(round->Id(), playerId);
    if (!group || group == game.GetGroupByUserId(round->Id(), userId))
        return false;
    auto const score = HoleResultExtensions::FindResult(game.PlayedHoles, round->Id(), playerId, holeNumber);
    return score && score->IsPlayed()
        && HolesTypeExtensions::IsHidden(round->HolesType(), holeNumber, group->StartHole(), hidden);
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
