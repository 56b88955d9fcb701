/*
 * Lists the members of the contest settings and contest results for the record code, each under an
 * explicit name. Both tables are built at the first call and shared from then on.
 */
#include "Lark/Setup/Contest.h"

#include "Core/MemberTable.h"

namespace Lark::Setup {

MemberTable const& ContestConfig::Members()
{
    static auto const table = MemberTable::Of<ContestConfig>({
        Field<&ContestConfig::ClosestToPin>("ClosestToPin"),
        Field<&ContestConfig::LongestDrive>("LongestDrive"),
        Field<&ContestConfig::StraightestDrive>("StraightestDrive"),
        Field<&ContestConfig::MeasureResultsClosestToPin>("MeasureResultsClosestToPin"),
        Field<&ContestConfig::MeasureResultsLongestDrive>("MeasureResultsLongestDrive"),
        Field<&ContestConfig::MeasureResultsStraightestDrive>("MeasureResultsStraightestDrive"),
    });
    return table;
}

MemberTable const& ContestResult::Members()
{
    // Position and IsDirty stand in the table but are marked as ignored, unlike the five fields
    // that make up the result itself.
    static auto const table = MemberTable::Of<ContestResult>({
        Field<&ContestResult::RoundId>("RoundId"),
        Field<&ContestResult::HoleNumber>("HoleNumber"),
        Field<&ContestResult::PlayerId>("PlayerId"),
        Field<&ContestResult::Value>("Value"),
        Field<&ContestResult::IsDeleted>("IsDeleted"),
        Field<&ContestResult::Position>("Position").Ignored(),
        Field<&ContestResult::IsDirty>("IsDirty").Ignored(),
    });
    return table;
}

}
