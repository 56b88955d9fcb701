/*
 * Tells which contest is held on which hole, from one list of hole numbers and one measuring flag
 * per type. GetHoles and IsMeasured map a type to its members, and the other lookups build on
 * them, so a new type needs a case in both as well as a place in the loops and in HasContests.
 */
#include "Lark/Game/Model/Contest.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Core/MemberTable.h"

namespace Lark::Game {

EnumNames const& NamesOf(ContestType)
{
    static EnumNames const names{{"None", ContestType::None}, {"ClosestToPin", ContestType::ClosestToPin},
        {"LongestDrive", ContestType::LongestDrive}, {"StraightestDrive", ContestType::StraightestDrive}};
    return names;
}

Contest ContestConfig::GetByHole(int hole) const
{
    // The order decides when a hole is on several lists, and it isn't that of the enumeration:
    // with hole 5 under both LongestDrive and StraightestDrive, the result is StraightestDrive.
    for (auto const type : {ContestType::ClosestToPin, ContestType::StraightestDrive, ContestType::LongestDrive}) {
        if (std::ranges::count(GetHoles(type), hole) > 0)
            return {type, IsMeasured(type)};
    }
    return {};
}

std::vector<int> const& ContestConfig::GetHoles(ContestType type) const
{
    // Static because a reference to it is returned; a plain local would be gone by then.
    // ContestType::None ends up here.
    static std::vector<int> const none;
    switch (type) {
    case ContestType::ClosestToPin:
        return ClosestToPin;
    case ContestType::LongestDrive:
        return LongestDrive;
    case ContestType::StraightestDrive:
        return StraightestDrive;
    default:
        return none;
    }
}

bool ContestConfig::HasContests() const
{
    return !ClosestToPin.empty() || !LongestDrive.empty() || !StraightestDrive.empty();
}

bool ContestConfig::IsMeasured(ContestType type) const
{
    switch (type) {
    case ContestType::ClosestToPin:
        return MeasureResultsClosestToPin;
    case ContestType::LongestDrive:
        return MeasureResultsLongestDrive;
    case ContestType::StraightestDrive:
        return MeasureResultsStraightestDrive;
    default:
        return false;
    }
}

std::vector<std::pair<ContestType, int>> ContestConfig::GetContestTypesOrdered() const
{
    std::vector<std::pair<ContestType, int>> types;
    // The minimum of an empty list is undefined, so HasContest is asked first. The lists needn't
    // be sorted: {7, 3} gives 3, an empty one -1.
    for (auto const type : {ContestType::ClosestToPin, ContestType::LongestDrive, ContestType::StraightestDrive})
        types.emplace_back(type, HasContest(type) ? std::ranges::min(GetHoles(type)) : -1);
    return types;
}

void ContestConfig::SortConfigHoles()
{
    // Goes over pointers so that the members themselves are sorted and not copies.
    for (auto* const holes : {&ClosestToPin, &LongestDrive, &StraightestDrive})
        std::ranges::sort(*holes);
}

MemberTable const& ContestConfig::Members()
{
    static auto const table = MemberTable::Of<ContestConfig>({
        Field<&ContestConfig::ClosestToPin>(),
        Field<&ContestConfig::LongestDrive>(),
        Field<&ContestConfig::StraightestDrive>(),
        Field<&ContestConfig::MeasureResultsClosestToPin>(),
        Field<&ContestConfig::MeasureResultsLongestDrive>(),
        Field<&ContestConfig::MeasureResultsStraightestDrive>(),
    });
    return table;
}

MemberTable const& ContestResult::Members()
{
    static auto const table = MemberTable::Of<ContestResult>({
        Field<&ContestResult::RoundId>(),
        Field<&ContestResult::HoleNumber>(),
        Field<&ContestResult::PlayerId>(),
        Field<&ContestResult::Type>(),
        Field<&ContestResult::Value>(),
        Field<&ContestResult::IsDeleted>(),
        Field<&ContestResult::Position>().Ignored(),
        Field<&ContestResult::IsDirty>().LocalOnly(),
        Field<&ContestResult::Change>(),
    });
    return table;
}

}
