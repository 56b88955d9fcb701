/*
 * Finds a group and a team, round by round, for players whose place no longer fits the round's
 * limits. SeatPlayers asks WhyToMove about one player after the other and acts at once, so each
 * answer rests on the moves before it. Seat moves one player alone, JoinLargerTeam a whole team
 * within its group. Afterwards SplitThirdSides parts teams that are still too many, and GiveOrders
 * sees to groups in which two players have the same order. The sizes from CountPlayersInGroups
 * have to be taken before the game changes, since they show which groups have grown.
 */
#include "Lark/Game/Model/Operations/Seating.h"

#include <algorithm>
#include <functional>
#include <vector>

#include "Core/CollectionExtensions.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"

namespace Lark::Game::Seating {

namespace {

bool HasOwnScores(GameEvent const& game, EventRound const& round, int64_t id)
{
    return !game.GetHoleScoresByUserId(round.Id(), id).empty();
}

bool HasScores(GameEvent const& game, EventRound const& round, Player const& player)
{
    // In a combined team game scores can stand under the team's id, so one of them ties down all
    // its members.
    bool const hasOneBall = GameFormatSettings::IsCombinedTeamGame({round.PrimaryGame()});
    return HasOwnScores(game, round, player.UserId) || (hasOneBall && HasOwnScores(game, round, player.Team.Id));
}

std::ptrdiff_t SizeOf(GameEvent const& game, int64_t teamId) { return std::ssize(game.GetPlayersByTeamId(teamId)); }

bool IsFullFor(EventRound const& round, RoundGroup const& group, int64_t userId)
{
    // The player's own place isn't counted against them: with a limit of 4, a group of four is
    // full for a stranger (4 - 0) but not for one of its members (4 - 1).
    return std::ssize(group.GetPlayers()) - group.HasPlayer(userId) >= round.MaxPlayersInGroup();
}

bool HasGrown(RoundGroup const& group, GroupSizes const& former)
{
    // Grown means that nobody here was in a group this large before. If four become five, the
    // former sizes are 4 and it has grown; if one of them already had 5, it hasn't, and the group
    // is left as it is. Players without a former size don't matter.
    return std::ranges::none_of(group.GetPlayers(), [&](PlayerRef const& place) {
        auto const found = former.find(place.UserId);
        return found != former.end() && found->second >= std::ssize(group.GetPlayers());
    });
}

std::vector<PlayerPtr> InOrderOfMoving(GameEvent const& game, EventRound const& round)
{
    // Whoever comes first in this list is asked first to move. With five in a group for four, the
    // latest without scores goes, and the others then find that there is room.
    auto players = game.GetPlayers();
    std::ranges::reverse(players); // Those with scores stay if they can, then those who came first.
    std::ranges::stable_partition(players, [&](PlayerPtr const& player) { return !HasScores(game, round, *player); });
    // Whoever makes way in their team leaves a place, so that no other pair of the group is torn apart.
    std::ranges::stable_partition(players, [&](PlayerPtr const& player) {
        // This partition comes last and so outweighs the one before, which still decides the order
        // within both parts.
        return player->Team.Id != 0 && SizeOf(game, player->Team.Id) > round.MaxPlayersInTeam();
    });
    return players;
}

// The own group first, then those that have players.
std::vector<RoundGroupPtr> FindGroups(
    GameEvent const& game, EventRound const& round, RoundGroupPtr const& own, int64_t userId)
{
    // The sorts are stable and the later one outweighs the earlier: own group, then groups with
    // players, then empty ones.
    auto groups = game.GetGroups(round.Id());
    std::ranges::stable_partition(groups, [](auto const& group) { return !group->GetPlayers().empty(); });
    std::ranges::stable_partition(groups, [&](auto const& group) { return group == own; });
    // Nobody scores in a closed one any more, and what was scored elsewhere mustn't count for another team.
    bool const bringsScores = GameFormatSettings::IsTeamGame({round.PrimaryGame(), round.SecondaryGame()})
        && HasOwnScores(game, round, userId);
    std::erase_if(groups, [&](auto const& group) {
        return group != own
            && (group->Status == RoundGroupStatus::Closed || (bringsScores && !group->GetPlayers().empty()));
    });
    return groups;
}

bool Move(GameEvent& game, EventRoundPtr const& round, PlayerRef const& place, RoundGroupPtr const& group,
    TeamPtr const& team)
{
    // Handicap, its status and the tee come from the place, so that they survive the move.
    return game.AddPlayer(round, game.GetPlayer(place.UserId), group, place.Hcp, team, /*order=*/0,
        /*addToNewTeam=*/false, place.HcpStatus, place.TeeboxId);
}

// Where a group has a team too many: one that has room for all of this one. What these have scored stays theirs.
TeamPtr FindLargerTeam(GameEvent const& game, EventRound const& round, RoundGroup const& group, TeamPtr const& team)
{
    auto const teams = game.GetTeamsByGroupId(group.Id());
    auto const members = game.GetPlayersByTeamId(team->Id);
    auto const hasScores = [&](PlayerPtr const& player) { return HasScores(game, round, *player); };
    // Three teams of 1, 1 and 2 players, with at most two teams of two: a single finds the other
    // single, as 1 + 1 fits, but not the pair, as 2 + 1 doesn't.
    if (std::ssize(teams) <= round.MaxTeams() || std::ranges::any_of(members, hasScores))
        return nullptr;
    auto const found = std::ranges::find_if(teams, [&](TeamPtr const& other) {
        return other != team && SizeOf(game, other->Id) + std::ssize(members) <= round.MaxPlayersInTeam();
    });
    return found == teams.end() ? nullptr : *found;
}

bool JoinLargerTeam(GameEvent& game, EventRoundPtr const& round, Player const& player)
{
    // Only for Reason::IsApart: WhyToMove has just found group, team and larger team in the same
    // state of the game, so none of them is null.
    auto const group = game.GetGroupByUserId(round->Id(), player.UserId);
    auto const team = game.GetTeamByUserId(player.UserId);
    auto const larger = FindLargerTeam(game, *round, *group, team);
    bool hasChanged = false;
    for (auto const& member : game.GetPlayersByTeamId(team->Id))
        hasChanged |= Move(game, round, group->GetPlayer(member->UserId), group, larger);
    return hasChanged;
}

bool Seat(GameEvent& game, EventRoundPtr const& round, Player const& player)
{
    auto const own = game.GetGroupByUserId(round->Id(), player.UserId);
    auto const groups = FindGroups(game, *round, own, player.UserId);
    // A copy, as the move may change the group from which it comes. Who has no group yet starts
    // with their own handicap and the round's default tee for their gender.
    auto const place = own ? own->GetPlayer(player.UserId)
                           : PlayerRef(player, player.Hcp, /*order=*/0, Handicaps::WHSRoundStatus::NONE, /*status=*/{},
                                 round->DefaultTeeboxId().GetDefaultTeeboxIdByGender(player.Gender));
    auto const moveTo = [&](RoundGroupPtr const& group) {
        return !IsFullFor(*round, *group, player.UserId) && Move(game, round, place, group, /*team=*/nullptr);
    };
    // Stops at the first group that takes the player. A new one is added only when all of them
    // have failed, so no empty group is left over from a successful search.
    return std::ranges::any_of(groups, moveTo)
        || moveTo(GroupUtils::AddGroupToRound(game, round, /*ignoreEvent=*/true));
}

// Both phones have found opponents for one pair, and these have scored. A match has no third side, so the later one goes
// on by itself.
bool SplitThirdSides(GameEvent& game, EventRoundPtr const& round)
{
    bool hasChanged = false;
    for (auto const& group : game.GetGroups(round->Id())) {
        auto teams = game.GetTeamsByGroupId(group->Id());
        // Takes teams from the end of a local list: with a limit of 2 and four teams, the fourth
        // and then the third get a group of their own. Where one team can play alone, MinTeams is
        // 1 and nothing is split.
        for (; round->MinTeams() > 1 && std::ssize(teams) > round->MaxTeams(); teams.pop_back()) {
            auto const own = GroupUtils::AddGroupToRound(game, round, /*ignoreEvent=*/true);
            for (auto const& player : game.GetPlayersByTeamId(teams.back()->Id))
                hasChanged |= Move(game, round, group->GetPlayer(player->UserId), own, teams.back());
        }
    }
    return hasChanged;
}

bool GiveOrders(GameEvent& game, EventRoundPtr const& round)
{
    bool hasChanged = false;
    for (auto const& group : game.GetGroups(round->Id())) {
        auto const haveTwins = [&] {
            return CollectionExtensions::HasDuplicates(group->GetPlayers(), &PlayerRef::Order);
        };
        if (!haveTwins())
            continue;
        game.ReorderPlayers(round, group);
        // Counts as a change only if the equal orders are really gone.
        hasChanged |= !haveTwins();
    }
    return hasChanged;
}

}

GroupSizes CountPlayersInGroups(GameEvent const& game)
{
    GroupSizes sizes;
    for (auto const& group : game.GetGroups()) {
        // Who stands in several groups keeps the size of the last one listed.
        for (auto const& place : group->GetPlayers())
            sizes[place.UserId] = std::ssize(group->GetPlayers());
    }
    return sizes;
}

// The order of the tests matters. A missing place, a torn team and a team that is too large move
// even players with scores; a group that is too large, or a team that could join another, moves
// only those without.
Reason WhyToMove(GameEvent const& game, EventRound const& round, Player const& player, GroupSizes const& former)
{
    auto const group = game.GetGroupByUserId(round.Id(), player.UserId);
    auto const team = game.GetTeamByUserId(player.UserId);
    if (!group || !team || team->IsDeleted())
        return Reason::HasNoPlace;

    auto const isElsewhere = [&](PlayerPtr const& partner) {
        auto const other = game.GetGroupByUserId(round.Id(), partner->UserId);
        // A partner without any group doesn't tear the team; that one is seated on their own turn.
        return other && other != group;
    };
    if (std::ranges::any_of(game.GetPlayersByTeamId(team->Id), isElsewhere))
        return Reason::IsTorn;

    // A group may have one player too many who has scores in it, but in a team they would change its result.
    if (SizeOf(game, team->Id) > round.MaxPlayersInTeam())
        return Reason::IsOneTooMany;
    if (HasScores(game, round, player))
        return Reason::None;
    // Both are needed: five in a group for four are too many (5 - 1 >= 4), but only if the group
    // has grown to that size.
    if (IsFullFor(round, *group, player.UserId) && HasGrown(*group, former))
        return Reason::IsOneTooMany;

    return FindLargerTeam(game, round, *group, team) ? Reason::IsApart : Reason::None;
}

bool SeatPlayers(GameEvent& game, GroupSizes const& former)
{
    if (game.GetGameEventType() != GameEventType::Single || game.IsReadOnly)
        return false;
    bool hasChanged = false;
    for (auto const& round : game.Rounds) {
        if (!round->GetGameFormat(/*primary=*/true))
            continue;
        for (auto const& player : InOrderOfMoving(game, *round)) {
            // Asked anew for each player, as an earlier move may have made room or taken it.
            auto const reason = WhyToMove(game, *round, *player, former);
            if (reason == Reason::None)
                continue;
            if (reason == Reason::IsApart) {
                hasChanged |= JoinLargerTeam(game, round, *player);
                continue;
            }
            if (reason == Reason::IsTorn) {
                // Fetched before the removal, after which the player no longer leads to this team.
                // The player leaves alone, and is then seated like somebody without a team.
                auto const team = game.GetTeamByUserId(player->UserId);
                TeamUtils::RemovePlayerFromTeam(game, player->UserId, /*retainEmptyTeam=*/false);
                team->UpdateTeamGroupsForRound(game, round->Id());
            }
            hasChanged |= Seat(game, round, *player);
        }
        // Only now are the teams settled. Splitting moves players once more, so the orders are
        // checked after it.
        hasChanged |= SplitThirdSides(game, round);
        hasChanged |= GiveOrders(game, round);
    }
    return hasChanged;
}

}
