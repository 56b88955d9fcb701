/*
 * Maintains a team's list of the groups its players are in, and swaps the word in generated team
 * names when the format changes. Each entry in TeamGroups is a snapshot of a group's round, id and
 * deleted flag, so it must be made again when the group changes.
 */
#include "Lark/Game/Model/Team.h"

#include <algorithm>

#include "Core/MemberTable.h"
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"

namespace Lark::Game {

bool Team::HasGroup(int64_t groupId) const
{
    return std::ranges::find(TeamGroups, groupId, &RoundGroupRef::GroupId) != TeamGroups.end();
}

void Team::GenerateTeamGroup(RoundGroup const& group)
{
    // Removing the old entry first prevents duplicates and refreshes the deleted flag; the new one
    // moves to the end.
    std::erase_if(TeamGroups, [&](RoundGroupRef const& reference) { return reference.GroupId == group.Id(); });
    TeamGroups.push_back(RoundGroupRef(group));
}

void Team::UpdateTeamGroupsForRound(GameEvent const& game, int64_t roundId, bool includeDeleted)
{
    if (roundId == 0)
        return;
    // Clearing the whole round first also drops groups that the team has left. References to other
    // rounds stay.
    std::erase_if(TeamGroups, [&](RoundGroupRef const& reference) { return reference.RoundId == roundId; });
    for (auto const& group : TeamUtils::GetTeamGroupsByRoundId(game, Id, roundId, includeDeleted))
        GenerateTeamGroup(*group);
}

void Team::UpdateTeamNameFormat(int64_t gameFormat)
{
    bool const isMatch = gameFormat == GameFormat::MatchPlayIndividual;
    auto const oldWord = isMatch ? TeamUtils::TeamName : TeamUtils::MatchName;
    auto const newWord = isMatch ? TeamUtils::MatchName : TeamUtils::TeamName;
    // Names that golfers have chosen are left alone, whatever words are in them.
    if (!_name.starts_with(oldWord))
        return;
    // Only a blank and then nothing but digits counts as generated: "TEAM 2" becomes "MATCH 2",
    // while "TEAM 2B" and "TEAM" stay. The size check comes first because number may be empty.
    auto const number = std::string_view(_name).substr(oldWord.size());
    if (number.size() >= 2 && number[0] == ' '
        && std::ranges::all_of(number.substr(1), [](char digit) { return digit >= '0' && digit <= '9'; }))
        _name.replace(0, oldWord.size(), newWord);
}

MemberTable const& Team::Members()
{
    static auto const table = MemberTable::Of<Team>({
        Property<&Team::Id>(),
        Property<&Team::Name, &Team::SetName>(),
        Field<&Team::Status>(),
        Property<&Team::IsDeleted, &Team::SetIsDeleted>(),
        Field<&Team::TeamGroups>().LocalOnly(),
    });
    return table;
}

MemberTable const& SuperTeam::Members()
{
    static auto const table = MemberTable::Of<SuperTeam>({
        Property<&SuperTeam::Id>(),
        Property<&SuperTeam::Name, &SuperTeam::SetName>(),
        Property<&SuperTeam::IsDeleted, &SuperTeam::SetIsDeleted>(),
    });
    return table;
}

}
