/*
 * Puts players into the slots of a round's matches and takes them back to the pool. Slots count
 * from 1 and are matched with PlayerRef::Order; whether the round is singles decides which side a
 * slot belongs to and when it must be filled. A player's tee is remembered before a move, so that
 * PlacePlayer can restore it.
 */
#include "Lark/RedVsBlue/Services/MatchPlacing.h"

#include <algorithm>

#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/MultiroundTeeboxUtils.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/RedVsBlue/Services/RvBUtils.h"

namespace Lark::RedVsBlue::MatchPlacing {

using namespace Game;
namespace Formats = Game::GameFormatSettings;

namespace {

void RememberTee(RoundGroup const& group, int64_t userId)
{
    MultiroundTeeboxUtils::UpdateTeeboxData(userId, group.GetPlayer(userId).TeeboxId);
}

}

bool IsSingles(EventRound const& round) { return round.PrimaryGame() == Game::GameFormat::MatchPlayIndividual; }

int64_t GetSide(EventRound const& round, int slot)
{
    // In singles the odd slots are red and the even ones blue; otherwise 1 and 2 are red, and
    // higher slots blue.
    return (IsSingles(round) ? slot % 2 == 1 : slot <= 2) ? RvBUtils::RedTeamId : RvBUtils::BlueTeamId;
}

PlayerRef GetEntry(RoundGroup const& group, int slot)
{
    auto const found = std::ranges::find(group.Players, slot, &PlayerRef::Order);
    return found != group.Players.end() ? *found : PlayerRef();
}

bool IsPlayerRequired(EventRound const& round, RoundGroup const& group, int slot)
{
    auto const isTaken = [&group](int other) { return GetEntry(group, other).IsValid(); };
    // Singles opponents sit in pairs, 1 with 2 and 3 with 4, so slot 3 is required as soon as 4 is
    // taken, and the reverse.
    if (IsSingles(round))
        return isTaken(slot % 2 == 1 ? slot + 1 : slot - 1);
    // Otherwise only the first slot of a side can be required, and only while its partner's slot
    // is free and the other side has someone. With just slot 3 taken, slot 1 is required but 2 is
    // not.
    if (slot % 2 == 0 || isTaken(slot + 1))
        return false;
    return slot == 1 ? isTaken(3) || isTaken(4) : isTaken(1) || isTaken(2);
}

void PlacePlayer(GameEvent& game, EventRoundPtr const& round, int64_t userId, GroupPlacementData const& target)
{
    auto const player = game.GetPlayer(userId);
    auto const to = game.GetGroupById(target.GroupId);
    if (!player || !to || to->IsDeleted())
        return;
    auto const from = game.GetGroupByUserId(round->Id(), userId);
    auto const other = game.GetPlayer(GetEntry(*to, target.Order).UserId);
    if (from && other)
        return game.SwapPlayers(round, player, other, /*keepTeams=*/false);

    if (from)
        RememberTee(*from, userId);
    // The player takes the team of whoever makes way, with its scores.
    auto const team = other
        ? game.GetTeamByUserId(other->UserId)
        : RvBUtils::FindTeamForPlayer(game, to, player, Formats::IsTeamGame({round->PrimaryGame()}), target.Order);
    // The team was looked up above because the leaving player is about to lose it. It is retained
    // even when empty, since the newcomer joins it.
    if (other) {
        to->DeletePlayer(other);
        TeamUtils::RemovePlayerFromTeam(game, other->UserId, /*retainEmptyTeam=*/true);
    }
    // An id of 0 means that no tee is remembered, and the round's default for the player's gender
    // is used.
    auto teeboxId = MultiroundTeeboxUtils::GetTeeboxId(userId, /*teamId=*/0);
    if (teeboxId == 0)
        teeboxId = round->DefaultTeeboxId().GetDefaultTeeboxIdByGender(player->Gender);
    game.AddPlayer(round, player, to, player->Hcp, team, target.Order, /*addToNewTeam=*/!team,
        Handicaps::WHSRoundStatus::NONE, teeboxId);
    RvBUtils::NormalizeMatchNames(game, round->Id());
}

void MoveBackToPool(GameEvent& game, EventRound const& round, int64_t userId)
{
    auto const group = game.GetGroupByUserId(round.Id(), userId);
    if (!group)
        return;
    // The tee is read from the group's entry, so this must come before the deletion.
    RememberTee(*group, userId);
    group->DeletePlayer(game.GetPlayer(userId));
    // Nobody takes over the place here, so an emptied team needn't be retained.
    TeamUtils::RemovePlayerFromTeam(game, userId, /*retainEmptyTeam=*/false);
}

}
