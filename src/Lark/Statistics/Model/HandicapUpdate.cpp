/*
 * Applies a new handicap to the goal and words the outcome. UpdateMilestoneProgression comes
 * first, since it sets GoalAchieved and may set the completion date that the days are counted to.
 */
#include "Lark/Statistics/Model/HandicapUpdate.h"

#include <algorithm>

#include "Lark/Statistics/Model/HandicapGoal.h"
#include "Core/Format.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Statistics {

bool HandicapUpdate::UpdateMilestoneProgression(DateTime now)
{
    // A goal completed earlier stops here, so GoalAchieved isn't raised a second time.
    if (!Goal || Goal->IsCompleted() || !Statistics::HandicapGoal::Advance(*Goal, NewHcp, now))
        return false;
    GoalAchieved = Goal->IsCompleted();
    return true;
}

std::string HandicapUpdate::ChangeText() const { return Format::Number(OldHcp - NewHcp, "+0.0;-0.0;0.0"); }

float HandicapUpdate::GoalProgress() const
{
    return Goal ? std::clamp(Statistics::HandicapGoal::Progress(*Goal, NewHcp), 0.f, 1.f) : 0;
}

int HandicapUpdate::DaysToGoal() const
{
    // A span of 0 days becomes 1, which makes GoalText choose the at-once text.
    return Goal && Goal->CompletedAt ? std::max(1, (*Goal->CompletedAt - Goal->StartedAt).Days()) : 1;
}

std::string HandicapUpdate::GoalText() const
{
    using Texts::ScriptLocalization::Get;
    int const days = DaysToGoal();
    return days > 1 ? Get("HCP_Updated_Motivational_Goal_Achieved", "", days)
                    : Get("HCP_Updated_Motivational_Goal_AchievedAtOnce");
}

}
