#include "Lark/GameSession/Services/GameScoringUtils.h"

#include <algorithm>
#include <map>

#include "Lark/Base/Services.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Operations/HoleLookups.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/PlayerUtils.h"
#include "Lark/Game/Model/Operations/ScoreUtils.h"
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
    std::erase_if(ids, [&](int64_t id) {
        return !PlayerUtils::IsEligibleForScoring(game, &round, id)
            || GameScoringUtils::HasGivenUpBesideOthers(game, round, group, id);
    });
    return ids;
}

// Which holes a player or team has played, as places in the group's order of play.
struct Progress {
    std::vector<int> Missing;
    int First = 18;
    int Reached = 0; // The place after the last score.
    bool IsOwn = false; // The user's, who is there to enter the next score.
};

// Who has come late or gone home doesn't hold up the others.
bool IsAwaited(std::vector<Progress> const& group, Progress const& player, int place)
{
    if (place < player.First && player.Reached > 0)
        return std::ranges::none_of(group, [&](Progress const& other) { return other.First <= place; });
    auto const isAhead = [&](Progress const& other) { return other.Reached >= player.Reached + 2; };
    auto const ahead = size_t(std::ranges::count_if(group, isAhead));
    return place < player.Reached || player.IsOwn || ahead < std::clamp<size_t>(group.size() - 1, 1, 2);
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
    auto const isOfPlayer = [&](auto const& score) {
        return score->RoundId == roundId && score->UserId == playerId && score->IsPlayed();
    };
    return game && std::ranges::any_of(game->PlayedHoles, isOfPlayer); // Also on holes that the round has lost.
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
    auto const hasOnlyThis = [&](int64_t id) {
        auto const scores = game->GetHoleScoresByUserId(stored->RoundId(), id);
        return scores.size() == 1 && scores.front()->HoleNumber == holeNumber;
    };
    return stored && std::ranges::all_of(GetScoringUnits(*game, *stored), hasOnlyThis);
}

std::vector<GameScoringUtils::OpenHole> GameScoringUtils::GetOpenHoles(
    GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group)
{
    if (!game || !round || !group)
        return {};
    auto const service = Services::Get<GameService>();
    auto const config = service ? service->RoundConfigStore.Get(round->Id()) : RoundConfig();
    auto const count = HolesTypeExtensions::HoleCount(round->HolesType());
    auto const start = std::max(group->StartHole(), 1);
    auto const placeOf = [&](int hole) { return (hole - start + count) % count; };
    auto const unitOf = [&](int64_t userId) { return GetScoringUnit(*game, *round, userId); };
    auto const own = unitOf(Shell::SignedInUserId());
    std::map<int64_t, int> begins; // The place of who has joined the group on its way.
    for (auto const& entry : group->Players) {
        int const place = entry.FirstHole == 0 ? 0 : placeOf(entry.FirstHole);
        auto const unit = begins.try_emplace(unitOf(entry.UserId), place).first;
        unit->second = std::min(unit->second, place);
    }
    std::vector<Progress> players;
    for (auto const id : GetEligibleUnits(*game, *round, *group)) {
        if (std::ranges::count(config.NotEditablePlayers, id) > 0)
            continue;
        auto& player = players.emplace_back(Progress{.IsOwn = id == own});
        for (auto const hole : GetHolesWithoutScore(*game, *round, id))
            player.Missing.push_back(placeOf(hole));
        for (auto const& score : game->GetHoleScoresByUserId(round->Id(), id)) {
            if (score->Unplayed != UnplayedHole::No)
                continue; // Who has finished a match early isn't ahead of the others.
            player.First = std::min(player.First, placeOf(score->HoleNumber));
            player.Reached = std::max(player.Reached, placeOf(score->HoleNumber) + 1);
        }
        if (player.Reached == 0 && begins[id] > 0)
            player.First = player.Reached = begins[id];
    }
    std::map<int, bool> places; // And whether somebody is awaited there.
    for (auto const& player : players) {
        for (auto const place : player.Missing)
            places[place] |= IsAwaited(players, player, place);
    }
    std::vector<OpenHole> holes;
    for (auto const& [place, isAwaited] : places)
        holes.push_back({HolesTypeExtensions::Convert(round->HolesType(), start + place), isAwaited});
    std::ranges::stable_partition(holes, &OpenHole::IsAwaited);
    return holes;
}

bool GameScoringUtils::HasGivenUpBesideOthers(
    GameEvent const& game, EventRound const& round, RoundGroup const& group, int64_t id)
{
    auto const board = GameEngineBridge::GetLeaderboard(/*primary=*/true);
    auto const hasGivenUp = [&](int64_t unit) {
        auto const match = board ? board->GetMatchUp(unit) : nullptr;
        return match && HasNamedWinner(game, round.Id(), *match) && !GetHolesWithoutScore(game, round, unit).empty();
    };
    return round.PrimaryGame() == GameFormat::MatchPlayIndividual && hasGivenUp(id)
        && !std::ranges::all_of(GetScoringUnits(game, group), hasGivenUp);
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
