/*
 * Answers questions about handicap rounds from the status that each player has in a group. Single
 * players are looked up by group or by round, and the yes-or-no questions about them compare that
 * status. The questions about any player search the groups of one round or of all. Nothing here
 * changes the game.
 */
#include "Lark/Handicaps/Services/WHSGameUtils.h"

#include <algorithm>

#include "Lark/Api/Session.h"
#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Handicaps {

using enum WHSRoundStatus;

namespace {

// A player without a group has the status NONE, so callers needn't check whether the lookup found
// one.
WHSRoundStatus StatusIn(Game::RoundGroupPtr const& group, int64_t userId)
{
    return group ? group->GetPlayer(userId).HcpStatus : NONE;
}

bool HasAnyPlayer(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, bool (*fits)(WHSRoundStatus))
{
    // The id 0 stands for all rounds. Without a game the answer is false.
    return game && std::ranges::any_of(game->GetGroups(round ? round->Id() : 0), [&](auto const& group) {
        return std::ranges::any_of(group->GetPlayers(), fits, &Game::PlayerRef::HcpStatus);
    });
}

}

WHSRoundStatus WHSGameUtils::GetHCPStatus(GamePtr const& game, int64_t userId, int64_t currentGroupId)
{
    return game ? StatusIn(game->GetGroupById(currentGroupId), userId) : NONE;
}

WHSRoundStatus WHSGameUtils::GetStatusInRound(GamePtr const& game, int64_t userId, int64_t roundId)
{
    return game ? StatusIn(game->GetGroupByUserId(roundId, userId), userId) : NONE;
}

bool WHSGameUtils::IsOwnHCPRound(GamePtr const& game, int64_t currentRoundId) const
{
    // This includes TOGGLED_ON, whereas the locked state below needs MARKED.
    return GetStatusInRound(game, _session.Data().UserId, currentRoundId) != NONE;
}

bool WHSGameUtils::IsOwnHCPRoundLocked(GamePtr const& game, int64_t currentRoundId) const
{
    return IsPlayingHCPRound(game, _session.Data().UserId, currentRoundId);
}

bool WHSGameUtils::IsPlayingHCPRound(GamePtr const& game, int64_t userId, int64_t currentRoundId)
{
    return GetStatusInRound(game, userId, currentRoundId) == MARKED;
}

bool WHSGameUtils::UnsentHcpScorecard(GamePtr const& game, int64_t userId, int64_t currentRoundId)
{
    auto const status = GetStatusInRound(game, userId, currentRoundId);
    // Both states count as unsent: a card that is MARKED and one that is already CALCULATED.
    return status == MARKED || status == CALCULATED;
}

bool WHSGameUtils::HasEnoughHoles(GamePtr const& game, int64_t userId, int64_t roundId)
{
    constexpr int FewestHoles = 9;
    // With 12 scores of which 4 are unplayed, 8 are left and the answer is false. Exactly 9 are
    // enough.
    return game
        && std::ranges::count(game->GetHoleScoresByUserId(roundId, userId), Game::UnplayedHole::No,
               [](auto const& score) { return score->Unplayed; })
        >= FewestHoles;
}

bool WHSGameUtils::IsHCPRoundActiveForAnyPlayer(GamePtr const& game, RoundPtr const& round)
{
    return HasAnyPlayer(game, round, [](WHSRoundStatus status) { return status != NONE && status != TOGGLED_ON; });
}

bool WHSGameUtils::IsHCPRoundToggledForAnyPlayer(GamePtr const& game, RoundPtr const& round)
{
    return HasAnyPlayer(game, round, [](WHSRoundStatus status) { return status == TOGGLED_ON; });
}

bool WHSGameUtils::IsValidTeeboxForHCPRound(
    GamePtr const& game, int64_t userId, Gender gender, int64_t roundId, int64_t teeboxId, int64_t currentRoundId)
{
    // The two round ids have different jobs: currentRoundId decides whether the rule applies,
    // roundId picks the course. A null game also ends here, since nobody plays a handicap round in
    // it, so the game can be used below without a check.
    if (!IsPlayingHCPRound(game, userId, currentRoundId))
        return true;
    auto const course = game->GetCourseByRoundId(roundId);
    return course && course->GetTeeboxById(teeboxId).IsValid(gender);
}

}
