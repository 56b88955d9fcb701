/*
 * Checks milestones and users' goals, judges whether a goal has been reached, and lists the fields
 * of both types in member tables. A UserMilestone contains a Milestone and builds its own validity
 * and text on it.
 */
#include "Lark/Statistics/Model/UserMilestone.h"

#include "Core/Format.h"
#include "Core/MemberTable.h"
#include "Core/Text.h"

namespace Lark::Statistics {

bool Milestone::IsValid() const { return Id >= 1 && !Text::IsBlank(Type); }

std::string Milestone::ToString() const
{
    return Format::Text("MS: {0}, {1}, {2}", Id, Type, TargetValue ? Format::Number(*TargetValue) : "");
}

MemberTable const& Milestone::Members()
{
    // Built on the first call and then reused.
    static auto const table = MemberTable::Of<Milestone>({
        Field<&Milestone::Id>(),
        Field<&Milestone::Type>(),
        Field<&Milestone::TargetValue>(),
    });
    return table;
}

// A goal that isn't saved yet has an Id of 0 and fails here.
bool UserMilestone::IsValid() const { return Milestone.IsValid() && Id >= 1 && UserId > 0; }

bool UserMilestone::IsGoalBetter() const
{
    // False also without a start or a target.
    return StartProgress && CustomTargetValue && *StartProgress < *CustomTargetValue;
}

bool UserMilestone::IsTargetAchieved() const
{
    if (!BestProgress || !CustomTargetValue)
        return false;
    // A goal can point either way: from -20 to -16, a best of -15.5 is enough; from -10 to -12,
    // one of -12.5 is. Without a start, the downward test applies.
    return IsGoalBetter() ? *BestProgress >= *CustomTargetValue : *BestProgress <= *CustomTargetValue;
}

std::string UserMilestone::ToString() const
{
    return Format::Text("UM: {0}, {1}, {2}, {3}", Id, UserId, IsValid(), Milestone.ToString());
}

MemberTable const& UserMilestone::Members()
{
    static auto const table = MemberTable::Of<UserMilestone>({
        Field<&UserMilestone::Id>(),
        Field<&UserMilestone::UserId>(),
        Field<&UserMilestone::Milestone>(),
        Field<&UserMilestone::StartedAt>(),
        Field<&UserMilestone::CompletedAt>(),
        Field<&UserMilestone::Progress>(),
        Field<&UserMilestone::StartProgress>(),
        Field<&UserMilestone::BestProgress>(),
        Field<&UserMilestone::CustomTargetValue>(),
    });
    return table;
}

}
