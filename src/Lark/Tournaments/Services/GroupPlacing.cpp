/*
 * Moves players and whole teams between the pool and the groups of a round. A move takes everyone
 * concerned out first, which stores their tee and handicap, and then lets them join, which reads
 * these again. After that the teams' own record of their groups is refreshed for the round.
 * Individual formats move single players and give them teams through EnsureTeams; team formats
 * move all players of a team, and AlignGroupsWithTeams repairs the groups after the teams
 * themselves have changed.
 */
#include "Lark/Tournaments/Services/GroupPlacing.h"

#include <algorithm>

#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/Game/Model/Operations/MultiroundTeeboxUtils.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/Tournaments/Services/MultiroundRoundHandicapUtils.h"

namespace Lark::Tournaments::GroupPlacing {

using namespace Game;

namespace {

constexpr int PlayersInScoringTeam = 4;

// A deleted group counts as none, so callers have just one case to check.
RoundGroupPtr FindGroup(GameEvent const& game, GroupPlacementData const& place)
{
    auto group = game.GetGroupById(place.GroupId);
    return group && !group->IsDeleted() ? group : nullptr;
}

// `teamId` is 0 for a player who is placed alone.
void Join(GameEvent const& game, EventRound const& round, RoundGroup& group, PlayerPtr const& player, int order,
    int64_t teamId)
{
    // Read before the newcomer is added, so that it is the hole of those already there.
    int const firstHole = GroupUtils::GetHoleInPlay(game, group);
    // A remembered tee wins, and 0 stands for none, which leads to the round's default for the
    // player's gender. The handicap works alike: a remembered 12.4 is used even if the player's
    // own is 15.
    auto teeboxId = MultiroundTeeboxUtils::GetTeeboxId(player->UserId, teamId);
    if (teeboxId == 0)
        teeboxId = round.DefaultTeeboxId().GetDefaultTeeboxIdByGender(player->Gender);
    group.AddPlayer(player, MultiroundRoundHandicapUtils::GetHcp(player->UserId).value_or(player->Hcp), order,
        Handicaps::WHSRoundStatus::NONE, teeboxId);
    GroupUtils::BeginOn(group, player->UserId, firstHole);
}

// The tee and handicap are stored before the deletion, because the entry that holds them goes with
// it. A player who is not in the group leaves no trace in the memory.
void Leave(RoundGroup& group, PlayerPtr const& player)
{
    auto const entry = group.GetPlayer(player->UserId);
    if (!entry.IsValid())
        return;
    MultiroundTeeboxUtils::UpdateTeeboxData(entry.UserId, entry.TeeboxId);
    MultiroundRoundHandicapUtils::UpdateHcp(entry.UserId, entry.Hcp);
    group.DeletePlayer(player);
}

void RefreshTeamOf(GameEvent const& game, int64_t userId, int64_t roundId)
{
    if (auto const team = game.GetTeamByUserId(userId))
        team->UpdateTeamGroupsForRound(game, roundId);
}

// Looks through the groups of all rounds, not just the one being edited.
bool IsInAnyGroup(GameEvent const& game, int64_t userId)
{
    return std::ranges::any_of(
        game.GetGroups(), [userId](RoundGroupPtr const& group) { return group->HasPlayer(userId); });
}

// Two teams of a group may have swapped players. Partners stand together, on the places that the group has.
void SeatPartnersTogether(GameEvent const& game, RoundGroup& group)
{
    // The teams keep the order in which their first players stand. With teams 1, 2, 1, 2 on places
    // 1 to 4, the sort keys are 0, 1, 0, 1, so the third player moves to place 2 and the second to
    // place 3. The stable sort keeps partners in their order, and the first and last player are
    // not touched.
    auto const places = group.GetPlayersInOrder();
    auto const teamOf = [&](PlayerRef const& place) { return PlayedGroups::GetTeamId(game, place); };
    auto seated = places;
    std::ranges::stable_sort(seated, {},
        [&](PlayerRef const& place) { return std::ranges::find(places, teamOf(place), teamOf) - places.begin(); });
    for (size_t index = 0; index < places.size(); ++index) {
        if (seated[index].UserId != places[index].UserId)
            group.UpdatePlayer(
                game.GetPlayer(seated[index].UserId), {}, places[index].Order, seated[index].HcpStatus, /*teeboxId=*/0);
    }
}

void MoveTeamPlayersToGroup(
    GameEvent& game, EventRoundPtr const& round, Team& team, RoundGroupPtr const& group, int order)
{
    auto const players = game.GetPlayersByTeamId(team.Id);
    // The team needs consecutive places. In a group of 4, two players from place 3 take 3 and 4,
    // as 3 + 2 is not above 5. From place 4 they would not fit, so both join with 0 and no place
    // is counted up.
    if (order + std::ssize(players) > round->GroupSize() + 1)
        order = 0;
    for (auto const& player : players) {
        Join(game, *round, *group, player, order, team.Id);
        if (order != 0 && order < round->GroupSize())
            ++order;
    }
    // The team's groups are refreshed only when all its players have joined.
    team.UpdateTeamGroupsForRound(game, round->Id());
    game.ReorderPlayers(round, group);
}

}

void Forget()
{
    MultiroundTeeboxUtils::Clear();
    MultiroundRoundHandicapUtils::Clear();
}

// ---- Individual formats

void PlacePlayer(
    GameEvent& game, EventRound const& round, GroupPlacementData const& source, GroupPlacementData const& target)
{
    auto const player = game.GetPlayer(source.UserId);
    auto const to = FindGroup(game, target);
    if (!player || !to)
        return;
    // Found by the player and not by the source's group id, so a player in the round is always
    // taken out of the group they are really in.
    auto const from = game.GetGroupByUserId(round.Id(), source.UserId);
    // Has to be read before Leave, which removes the entry. The player at the target gets this
    // place.
    int const formerOrder = from ? from->GetPlayer(source.UserId).Order : 0;
    if (from)
        Leave(*from, player);
    // Both have left before either joins, so a swap works within one group too: players on places
    // 1 and 3 simply trade them. Without a former group, the other one goes to the pool.
    if (auto const other = game.GetPlayer(target.UserId)) {
        Leave(*to, other);
        if (from)
            Join(game, round, *from, other, formerOrder, /*teamId=*/0);
        // The refresh finds the team through the player, so it comes before the player may lose
        // that team.
        RefreshTeamOf(game, other->UserId, round.Id());
        if (!IsInAnyGroup(game, other->UserId)) // Another round's scores need the team.
            TeamUtils::RemovePlayerFromTeam(game, other->UserId, /*retainEmptyTeam=*/true);
    }
    Join(game, round, *to, player, target.Order, /*teamId=*/0);
    RefreshTeamOf(game, player->UserId, round.Id());
}

void MovePlayerBackToPool(GameEvent& game, GroupPlacementData const& place)
{
    auto const player = game.GetPlayer(place.UserId);
    auto const group = FindGroup(game, place);
    if (!player || !group)
        return;
    Leave(*group, player);
    RefreshTeamOf(game, player->UserId, group->RoundId());
}

void EnsureTeams(GameEvent& game, EventRoundPtr const& round)
{
    // Counts all members of the team in the tournament, not just those in this round.
    auto const hasRoom = [&game](TeamPtr const& team) {
        return std::ssize(game.GetPlayersByTeamId(team->Id)) < PlayersInScoringTeam;
    };
    for (auto const& group : game.GetGroups(round->Id())) {
        for (auto const& player : game.GetPlayersByGroupId(group->Id())) {
            if (player->Team.Id != 0)
                continue;
            // Read anew for each player, as the previous one may have brought a new team. Starting
            // without teams, 6 players fill one team with 4 and a second with 2.
            auto const teams = game.GetTeams();
            auto const free = std::ranges::find_if(teams, hasRoom);
            auto const team = free != teams.end() ? *free : game.AddTeam(group, round, /*isMultiroundTeam=*/true);
            TeamUtils::AddPlayerToTeam(game, team->Id, player->UserId, /*order=*/0);
            team->UpdateTeamGroupsForRound(game, round->Id());
        }
    }
}

// ---- Team formats

std::vector<TeamPtr> GetTeams(GameEvent const& game, RoundGroup const& group)
{
    // Each team is listed once, at the place of its first player, and players without a known team
    // are passed over.
    std::vector<TeamPtr> teams;
    for (auto const& entry : group.GetPlayersInOrder()) {
        auto team = game.GetTeamById(PlayedGroups::GetTeamId(game, entry));
        if (team && std::ranges::find(teams, team) == teams.end())
            teams.push_back(std::move(team));
    }
    return teams;
}

void PlaceTeam(
    GameEvent& game, EventRound const& round, GroupPlacementData const& source, GroupPlacementData const& target)
{
    auto const team = game.GetTeamById(source.TeamId);
    auto const other = game.GetTeamById(target.TeamId);
    auto const from = FindGroup(game, source);
    auto const to = FindGroup(game, target);
    // A team that is replaced frees its place. With at most 2 teams, a group of 2 refuses a third
    // on an empty place, as 2 - 0 is not below 2, but accepts an exchange, as 2 - 1 is.
    if (!team || !to || std::ssize(GetTeams(game, *to)) - (other ? 1 : 0) >= round.MaxTeams())
        return;
    auto const stored = game.GetRoundById(round.Id());
    // Both teams leave before either joins, so that there is room and their tees and handicaps are
    // stored by the time they are read.
    MoveTeamBackToPool(game, source);
    MoveTeamBackToPool(game, target);
    // Only a team that came from a group sends the other one there. If it came from the pool, the
    // other stays in the pool.
    if (from && other)
        MoveTeamPlayersToGroup(game, stored, *other, from, source.Order);
    MoveTeamPlayersToGroup(game, stored, *team, to, target.Order);
}

void MoveTeamBackToPool(GameEvent& game, GroupPlacementData const& place)
{
    auto const team = game.GetTeamById(place.TeamId);
    auto const group = FindGroup(game, place);
    if (!team || !group)
        return;
    // The entries are read and stored before the deletions. The handicaps of the whole group are
    // noted, not only those of the leaving team.
    auto const entries = group->GetPlayers();
    auto const players = game.GetPlayersByTeamId(team->Id);
    MultiroundTeeboxUtils::UpdateTeamTeeboxData(team->Id, entries, players);
    for (auto const& entry : entries)
        MultiroundRoundHandicapUtils::UpdateHcp(entry.UserId, entry.Hcp);
    for (auto const& player : players)
        group->DeletePlayer(player);
    team->UpdateTeamGroupsForRound(game, group->RoundId());
}

void AlignGroupsWithTeams(GameEvent& game)
{
    for (auto const& round : game.Rounds) {
        if (!Game::GameFormatSettings::IsTeamGame({round->PrimaryGame(), round->SecondaryGame()}))
            continue;
        // The membership is settled first, since the seating sorts whoever is in the group then.
        // Groups already played keep their places.
        GroupUtils::RefreshGroupPlayersByTeams(game, round);
        for (auto const& group : game.GetGroups(round->Id())) {
            if (!PlayedGroups::IsPlayed(game, *group))
                SeatPartnersTogether(game, *group);
        }
    }
}

}
