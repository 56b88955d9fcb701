/*
 * Answers questions about the player pool and the sides of a Red-vs-Blue event, and adds or
 * removes players. The players themselves say which side they are on, through SuperTeam.Id, so the
 * lookups by side filter the pool instead of reading a member list. The sides are kept in
 * SuperTeams, where deleted ones can still be found.
 */
#include "Lark/Game/Model/SuperGameEvent.h"

#include <algorithm>

#include "Core/IdExtensions.h"
#include "Core/MemberTable.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"

namespace Lark::Game {

int64_t SuperGameEvent::GetSuperGameRoundFormatId(int64_t roundId) const
{
    // Games are searched in their order in Children, and the first one that has the round settles
    // the format.
    for (auto const& game : Children) {
        auto const round = std::ranges::find(game.Rounds, roundId, &RelatedRound::Id);
        if (round != game.Rounds.end())
            return round->PrimaryGame;
    }
    return 0;
}

SuperTeamPtr SuperGameEvent::GetTeamById(int64_t teamId) const
{
    return IdExtensions::FindById(SuperTeams.WithRemoved(), teamId);
}

std::vector<SuperTeamPtr> SuperGameEvent::GetTeams(bool includeDeleted) const
{
    return includeDeleted ? SuperTeams.WithRemoved() : IDeletableExtensions::NonDeleted(SuperTeams.WithRemoved());
}

std::vector<PlayerPtr> SuperGameEvent::GetPlayersByTeamId(int64_t teamId, bool includeDeleted) const
{
    auto players = GetPlayers(includeDeleted);
    std::erase_if(players, [teamId](PlayerPtr const& player) { return player->SuperTeam.Id != teamId; });
    // The sort is stable, so players with the same order on the side stay in pool order.
    std::ranges::stable_sort(players, {}, [](PlayerPtr const& player) { return player->SuperTeam.Order; });
    return players;
}

std::vector<PlayerPtr> SuperGameEvent::GetPlayersWithoutTeam(bool includeDeleted) const
{
    auto players = GetPlayers(includeDeleted);
    // Someone on a deleted side does not count as without a team, because GetTeamById finds
    // deleted sides too. An id that fits no side does count.
    std::erase_if(players, [this](PlayerPtr const& player) { return GetTeamById(player->SuperTeam.Id) != nullptr; });
    return players;
}

void SuperGameEvent::AddPlayer(PlayerPtr const& player, SuperTeamPtr const& superTeam, bool ignoreEvent)
{
    if (!player)
        return;
    DeletePlayer(player->UserId);
    // From here on the stored entry is changed, not the argument, since StorePlayer decides which
    // object is in the pool.
    auto const stored = StorePlayer(player);
    if (!stored->SuperTeam.PlayerHasResultsEntered)
        stored->SuperTeam = {}; // Whoever comes back without having played may get another side.
    if (superTeam)
        TeamUtils::AddPlayerToTeam(*this, superTeam->Id, stored, 0, /*ignoreEvent=*/false);
    if (!ignoreEvent)
        OnPropertyChanged();
}

void SuperGameEvent::DeletePlayer(int64_t userId)
{
    DeletePlayerRecord(userId);
    OnPropertyChanged();
}

void SuperGameEvent::DropNothings()
{
    // GetPlayersByTeamId and GetPlayersWithoutTeam use each player without a null check, so null
    // entries have to go once the event has been read.
    std::erase(Players.WithRemoved(), nullptr);
    std::erase(SuperTeams.WithRemoved(), nullptr);
}

MemberTable const& SuperGameEvent::Members()
{
    static auto const table = MemberTable::Of<SuperGameEvent, EventBase>({
        Field<&SuperGameEvent::SuperTeams>(),
        AfterReading<&SuperGameEvent::DropNothings>(),
    });
    return table;
}

}
