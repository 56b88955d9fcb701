/*
 * Lays out a round's group as sections of slots, and adds or moves players by means of that
 * layout. GetSections puts the group's players into slots by team and order, and Describe then
 * numbers the slots and marks those that must be filled. AddPlayer uses the same layout to find a
 * place, while MovePlayer gets its target from the caller. Both finish a successful change with
 * ReorderPlayers. GroupKey finds a group again after its id has changed.
 */
#include "Lark/Setup/Model/GroupLayout.h"

#include <algorithm>
#include <climits>

#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"

namespace Lark::Setup::GroupLayout {

using namespace Game;

namespace {

bool IsTeamGame(EventRound const& round)
{
    return GameFormatSettings::IsTeamGame({round.PrimaryGame(), round.SecondaryGame()});
}

bool IsFree(Slot const& slot) { return !slot.Player.IsValid(); }
bool IsEmpty(Section const& section) { return std::ranges::all_of(section.Slots, IsFree); }

// The wanted item if it is free, else the first free one, else a new one.
template<typename T>
T& Take(std::vector<T>& items, int wanted, bool (*isFree)(T const&))
{
    // A wanted index outside the list is allowed and falls through to the search. The returned
    // reference is lost once the vector grows again.
    if (wanted >= 0 && wanted < std::ssize(items) && isFree(items[size_t(wanted)]))
        return items[size_t(wanted)];
    auto const found = std::ranges::find_if(items, isFree);
    return found != items.end() ? *found : items.emplace_back();
}

// What the player had before leaving a round that has begun. Not valid for somebody new.
PlayerRef FindFormerPlace(GameEvent const& game, EventRound const& round, int64_t userId)
{
    if (!HasScores(game, round))
        return {};
    // Looks through deleted groups and entries as well, since that is where somebody who has left
    // can be found.
    for (auto const& group : game.GetGroups(round.Id(), /*includeDeleted=*/true)) {
        if (auto const place = group->GetPlayer(userId, /*includeDeleted=*/true); place.IsValid())
            return place;
    }
    return {};
}

void Describe(std::vector<Section>& sections, EventRound const& round, int size, bool hasTeams)
{
    bool const isMatchPlay = GameFormatSettings::IsMatchPlayFormat({round.PrimaryGame(), round.SecondaryGame()});
    for (int index = 0; auto& section : sections) {
        // With teams, the first MinTeams sections must be filled, and so must any later one that
        // already has a player.
        bool const isNeeded = hasTeams && (!IsEmpty(section) || index < round.MinTeams());
        // With a minimum of 2 and one player present, 1 is missing, so only the first free slot is
        // required. With enough players it is zero or less, and none is.
        auto missing = round.MinPlayersInTeam() - std::ranges::count_if(section.Slots, std::not_fn(IsFree));
        for (int place = 0; auto& slot : section.Slots) {
            // Orders run on from section to section, starting at 1. With a size of 2, the first
            // place of the second section gets 1 * 2 + 0 + 1 = 3.
            slot.Order = index * size + place + 1;
            // The count goes down only for a free slot in a needed section, because the earlier
            // conditions stop the evaluation.
            slot.IsRequired = isNeeded && IsFree(slot) && missing-- > 0;
            // In a team game a whole section shares a colour; otherwise the colours alternate from
            // place to place.
            if (isMatchPlay)
                slot.MatchColor = (IsTeamGame(round) ? index : place) % 2 == 0 ? "TEAM_RED" : "TEAM_BLUE";
            ++place;
        }
        ++index;
    }
}

}

bool HasScores(GameEvent const& game, EventRound const& round)
{
    return std::ranges::any_of(
        game.PlayedHoles, [&](auto const& score) { return score->RoundId == round.Id() && score->IsPlayed(); });
}

std::vector<Section> GetSections(GameEvent const& game, EventRound const& round, RoundGroup const& group)
{
    bool const hasTeams = IsTeamGame(round) || round.MaxTeams() > 1;
    // Groups of 4 with teams of 2 give a size of 2, and so two sections. Without teams the group
    // size alone counts. The lower bound of 1 keeps the divisions below valid.
    int const size = std::max(1, std::min(round.GroupSize(), hasTeams ? round.MaxPlayersInTeam() : INT_MAX));
    std::vector<Section> sections(size_t(std::max(1, round.MaxPlayersInGroup() / size)));
    for (auto& section : sections)
        section.Slots.resize(size_t(size));

    for (auto const& player : group.GetPlayersInOrder()) {
        auto const team = hasTeams ? PlayedGroups::GetTeam(game, round.Id(), player.UserId) : nullptr;
        // An empty section has no team yet and would match a player without one, so only sections
        // in use are compared.
        auto const own = std::ranges::find_if(
            sections, [&](Section const& section) { return !IsEmpty(section) && section.Team == team; });
        // Order starts at 1, so with a size of 2 a player of order 3 wants section (3 - 1) / 2 =
        // 1. If another team is there, the first empty section is taken, or a new one.
        auto& section = own != sections.end() ? *own : Take(sections, (player.Order - 1) / size, IsEmpty);
        section.Team = team;
        // A section that Take has just added has no slots. The maximum keeps those of a section
        // that has already grown beyond the size.
        section.Slots.resize(std::max(section.Slots.size(), size_t(size)));
        // Turns the order into a place within the section: order 3 in section 1 gives 3 - 1 - 2 =
        // 0. If that is taken or outside, the player still gets a slot.
        Take(section.Slots, player.Order - 1 - int(&section - sections.data()) * size, IsFree).Player = player;
    }
    // Has to wait until all players are placed, because what is required depends on the slots left
    // free.
    Describe(sections, round, size, hasTeams);
    return sections;
}

bool IsFull(EventRound const& round, RoundGroup const& group)
{
    return std::ssize(group.GetPlayers()) >= round.MaxPlayersInGroup();
}

bool AddPlayer(GameEvent& game, EventRoundPtr const& round, RoundGroupPtr const& group, PlayerPtr const& player)
{
    if (IsFull(*round, *group))
        return false;
    auto const former = FindFormerPlace(game, *round, player->UserId);
    auto const tee = round->DefaultTeeboxId().GetDefaultTeeboxIdByGender(player->Gender);
    for (auto const& section : GetSections(game, *round, *group)) {
        auto const slot = std::ranges::find_if(section.Slots, IsFree);
        if (slot == section.Slots.end())
            continue;
        // Somebody who returns to a round with scores keeps the earlier handicap and tee; others
        // get their current handicap and the default tee. A section without a team asks for a new
        // one.
        bool const isAdded = game.AddPlayer(round, player, group, former.IsValid() ? former.Hcp : player->Hcp,
            section.Team, slot->Order,
            /*addToNewTeam=*/!section.Team, Handicaps::WHSRoundStatus::NONE, former.TeeboxId ? former.TeeboxId : tee);
        game.ReorderPlayers(round, group);
        return isAdded;
    }
    return false;
}

bool MovePlayer(GameEvent& game, EventRoundPtr const& round, int64_t userId, GroupPlacementData const& target)
{
    auto const player = game.GetPlayer(userId);
    auto const from = game.GetGroupByUserId(round->Id(), userId);
    auto const to = game.GetGroupById(target.GroupId);
    if (!player || !from || !to || to->IsDeleted())
        return false;

    // A target with a player means a swap. The groups keep their sizes, so it needs no check for a
    // full group.
    if (target.UserId != 0) {
        game.SwapPlayers(round, player, game.GetPlayer(target.UserId), /*keepTeams=*/false);
    } else {
        // A move within the same group takes no extra place, so it is allowed even when the group
        // is full.
        if (from != to && IsFull(*round, *to))
            return false;
        // Read before the move, so that handicap, status and tee go along to the new place.
        auto const entry = from->GetPlayer(userId);
        if (!game.AddPlayer(round, player, to, entry.Hcp, game.GetTeamById(target.TeamId), target.Order,
                /*addToNewTeam=*/target.TeamId == 0, entry.HcpStatus, entry.TeeboxId))
            return false;
    }
    game.ReorderPlayers(round, to);
    return true;
}

GroupKey::GroupKey(GameEvent const& game, RoundGroup const& group) : _id(group.Id())
{
    auto const groups = game.GetGroups(group.RoundId());
    // If the group isn't listed, the position equals the number of groups.
    _position = size_t(std::ranges::find(groups, _id, &RoundGroup::Id) - groups.begin());
}

RoundGroupPtr GroupKey::Find(GameEvent const& game, EventRound const& round) const
{
    auto const groups = game.GetGroups(round.Id());
    if (auto const found = std::ranges::find(groups, _id, &RoundGroup::Id); found != groups.end())
        return *found;
    // Only a key with a negative id may fall back to its position, and only if the group there has
    // a positive id. A key of -1 at position 2 can thus find group 57, while a key of 40 whose
    // group has gone gives null.
    return _id < 0 && _position < groups.size() && groups[_position]->Id() > 0 ? groups[_position] : nullptr;
}

}
