/*
 * Keeps the places of the players in one group of a round. A player known to the server who leaves
 * stays in the list with a deleted mark, so WithRemoved gives all entries and plain access to
 * Players those that still count. AddPlayer serves for joining, coming back and changing a place,
 * and UpdatePlayer goes through it. RoundCount follows when AddPlayer or the DeletePlayer that
 * takes a PlayerPtr is used; deleting by id leaves it as it is.
 */
#include "Lark/Game/Model/RoundGroup.h"

#include <algorithm>
#include <bitset>
#include <climits>

#include "Core/CollectionExtensions.h"
#include "Core/DateTimeExtensions.h"
#include "Core/IdExtensions.h"
#include "Core/MemberTable.h"
#include "Lark/Game/Model/Operations/PlayerUtils.h"

namespace Lark::Game {

RoundGroup::RoundGroup(int64_t id, std::string name, int64_t roundId, int startHole, DateTime startTime)
    : _id(id),
      _roundId(roundId),
      _name(std::move(name)),
      _startHole(startHole),
      _startTime(DateTimeExtensions::NormalizeForBackend(startTime))
{
}

void RoundGroup::SetId(int64_t id) { Change(_id, id); }
void RoundGroup::SetRoundId(int64_t roundId) { Change(_roundId, roundId); }
void RoundGroup::SetName(std::string name) { Change(_name, std::move(name)); }
void RoundGroup::SetStartHole(int startHole) { Change(_startHole, startHole); }
void RoundGroup::SetIsDeleted(bool isDeleted) { Change(_isDeleted, isDeleted); }
void RoundGroup::SetStartTime(DateTime startTime)
{
    // Normalised as in the constructor, so that both ways store the time in the same form.
    Change(_startTime, DateTimeExtensions::NormalizeForBackend(startTime));
}

// The result is a copy, so changing it doesn't change the group. If nobody is found, IsValid is
// false for it, which UpdatePlayer relies on.
PlayerRef RoundGroup::GetPlayer(int64_t userId, bool includeDeleted) const
{
    return includeDeleted ? UIdExtensions::FindById(Players.WithRemoved(), userId)
                          : UIdExtensions::FindById(Players, userId);
}

std::vector<PlayerRef> RoundGroup::GetPlayers(bool includeDeleted) const
{
    return includeDeleted ? Players.WithRemoved() : IDeletableExtensions::NonDeleted(Players.WithRemoved());
}

std::vector<PlayerRef> RoundGroup::GetScoringEligiblePlayers(std::vector<int64_t> const& notEditablePlayers) const
{
    auto players = GetPlayers();
    std::erase_if(players, [&](PlayerRef const& entry) {
        return !entry.IsValid() || !entry.Status.empty()
            || std::ranges::find(notEditablePlayers, entry.UserId) != notEditablePlayers.end();
    });
    return players;
}

std::vector<PlayerRef> RoundGroup::GetPlayersInOrder() const
{
    auto players = GetPlayers();
    // Places without an order go to the end: 3, 0, 1 becomes 1, 3, 0. Equal orders keep their
    // sequence.
    std::ranges::stable_sort(players, {}, [](PlayerRef const& entry) { return entry.Order ? entry.Order : INT_MAX; });
    return players;
}

std::vector<PlayerRef> RoundGroup::GetEligiblePlayersInOrder(GameEvent const& game, EventRound const& round) const
{
    auto players = GetPlayersInOrder();
    // PlayerUtils decides with the game and the round, whereas GetScoringEligiblePlayers looks
    // just at the place and the given list.
    std::erase_if(players,
        [&](PlayerRef const& entry) { return !PlayerUtils::IsEligibleForScoring(game, &round, entry.UserId); });
    return players;
}

// A handicap or tee that isn't given is kept from the existing entry, also from a deleted one; a
// new entry gets 0. The status of the place is cleared in either case.
void RoundGroup::AddPlayer(PlayerPtr const& player, std::optional<double> hcp, int order,
    Handicaps::WHSRoundStatus hcpStatus, int64_t teeboxId)
{
    if (!player || player->UserId == 0)
        return;
    if (order == 0)
        order = GetFirstFreeOrderNumber();

    // This must be asked before the loop, which can bring a deleted entry back. Afterwards the
    // player would seem to have been here all along, and RoundCount wouldn't go up.
    bool const hadPlayer = HasPlayer(player->UserId);
    bool hasEntry = false;
    for (auto& entry : Players.WithRemoved()) {
        if (entry.UserId != player->UserId)
            continue;
        // The copy is needed because the assignment replaces the whole entry, and the constructor
        // leaves the team and the first hole at 0.
        PlayerRef const former = entry;
        entry =
            PlayerRef(*player, hcp.value_or(former.Hcp), order, hcpStatus, {}, teeboxId ? teeboxId : former.TeeboxId);
        entry.TeamId = former.TeamId;
        entry.TeamOrder = former.TeamOrder;
        entry.FirstHole = former.FirstHole;
        hasEntry = true;
    }
    if (!hasEntry)
        Players.push_back(PlayerRef(*player, hcp.value_or(0), order, hcpStatus, {}, teeboxId));
    // A deleted entry was taken off the count when the player left.
    if (!hadPlayer && player->RoundCount)
        ++*player->RoundCount;

    std::ranges::stable_sort(Players.WithRemoved(), CollectionExtensions::ZeroComparer(), &PlayerRef::Order);
    OnPropertyChanged();
}

void RoundGroup::UpdatePlayer(PlayerPtr const& player, std::optional<double> hcp, int order,
    Handicaps::WHSRoundStatus hcpStatus, int64_t teeboxId)
{
    auto const entry = player ? GetPlayer(player->UserId) : PlayerRef();
    // Passing on the present order keeps the player in place. With 0, AddPlayer would look for a
    // free one, and the player's own counts as taken.
    if (entry.IsValid())
        AddPlayer(player, hcp, order ? order : entry.Order, hcpStatus, teeboxId);
}

// A negative id is one that the server doesn't know yet, so the entry is really erased; a positive
// one is just marked. An id of 0 changes nothing. An entry that was already marked still gives
// true.
bool RoundGroup::DeletePlayer(int64_t userId)
{
    bool hasChanged = false;
    if (userId < 0) {
        hasChanged =
            std::erase_if(Players.WithRemoved(), [&](PlayerRef const& entry) { return entry.UserId == userId; }) > 0;
    } else if (userId > 0) {
        for (auto& entry : Players.WithRemoved()) {
            if (entry.UserId == userId)
                entry.IsDeleted = hasChanged = true;
        }
    }
    if (hasChanged)
        OnPropertyChanged();
    return hasChanged;
}

void RoundGroup::DeletePlayer(PlayerPtr const& player)
{
    if (!player)
        return;
    // Asked before the deletion, so that a second call doesn't count again: a RoundCount of 3
    // becomes 2 and stays 2.
    bool const hadPlayer = HasPlayer(player->UserId);
    DeletePlayer(player->UserId);
    if (hadPlayer && player->RoundCount)
        --*player->RoundCount;
}

void RoundGroup::DeletePlayers(std::vector<int64_t> const& userIds)
{
    for (int64_t const userId : userIds)
        DeletePlayer(userId);
}

// Deleted entries are skipped, so the place of somebody who has left is free again. With 1 and 3
// taken the result is 2; with all 20 taken it is 0, which means no order.
int RoundGroup::GetFirstFreeOrderNumber() const
{
    constexpr int MaxOrder = 20;
    std::bitset<MaxOrder + 1> taken;
    for (auto const& entry : Players) {
        if (entry.Order >= 1 && entry.Order <= MaxOrder)
            taken.set(size_t(entry.Order));
    }
    for (int order = 1; order <= MaxOrder; ++order) {
        if (!taken.test(size_t(order)))
            return order;
    }
    return 0;
}

MemberTable const& RoundGroup::Members()
{
    // The properties are listed with their setters, so a start time that is set through the table
    // is normalised too.
    static auto const table = MemberTable::Of<RoundGroup>({
        Property<&RoundGroup::Id, &RoundGroup::SetId>(),
        Property<&RoundGroup::RoundId, &RoundGroup::SetRoundId>(),
        Property<&RoundGroup::Name, &RoundGroup::SetName>(),
        Property<&RoundGroup::StartHole, &RoundGroup::SetStartHole>(),
        Field<&RoundGroup::Status>(),
        Property<&RoundGroup::IsDeleted, &RoundGroup::SetIsDeleted>(),
        Property<&RoundGroup::StartTime, &RoundGroup::SetStartTime>(),
        Field<&RoundGroup::Players>(),
    });
    return table;
}

MemberTable const& RoundGroupRef::Members()
{
    static auto const table = MemberTable::Of<RoundGroupRef>({
        Field<&RoundGroupRef::RoundId>(),
        Field<&RoundGroupRef::GroupId>(),
        Property<&RoundGroupRef::IsDeleted>(),
    });
    return table;
}

}
