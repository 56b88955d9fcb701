/*
 * Lists the members of the contest settings and results for the record code, in tables that are
 * built once. The fields take their names from the members, so renaming a member renames its
 * field.
 */
#include "Lark/Setup/Model/Contest.h"

#include "Core/MemberTable.h"

namespace Lark::Setup {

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
    // Position is marked as ignored, while IsDirty is marked as local only.
    static auto const table = MemberTable::Of<ContestResult>({
        Field<&ContestResult::RoundId>(),
        Field<&ContestResult::HoleNumber>(),
        Field<&ContestResult::PlayerId>(),
        Field<&ContestResult::Value>(),
        Field<&ContestResult::IsDeleted>(),
        Field<&ContestResult::Position>().Ignored(),
        Field<&ContestResult::IsDirty>().LocalOnly(),
    });
    return table;
}

}
