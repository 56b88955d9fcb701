/*
 * Turns a handicap into a goal and follows it: Suggest sets start and target, Progress places a
 * handicap between them, and Advance stores improvements in the goal that it is given, provided
 * that BestProgress is set.
 */
#include "Lark/Statistics/Model/HandicapGoal.h"

#include "Lark/Handicaps/Model/Handicap.h"

#include <cmath>

namespace Lark::Statistics {

UserMilestone HandicapGoal::Suggest(int64_t userId, float hcp, DateTime now)
{
    float const start = Handicaps::Handicap(hcp, /*isPlayingHcp=*/false).Value;
    // The size of the fifth is added, as larger is better: -20 aims at -16, and 5 at 6.
    Handicaps::Handicap const target(start + std::abs(start * 0.2f), /*isPlayingHcp=*/false);
    return {.UserId = userId, .StartedAt = now, .StartProgress = start, .CustomTargetValue = target.Value};
}

float HandicapGoal::Progress(UserMilestone const& goal, float hcp)
{
    if (!goal.StartProgress || !goal.CustomTargetValue)
        return 0;
    float const span = *goal.CustomTargetValue - *goal.StartProgress;
    // Without a distance to cover, the division below would be by zero.
    if (span == 0)
        return hcp >= *goal.CustomTargetValue ? 1 : 0;
    return (hcp - *goal.StartProgress) / span;
}

bool HandicapGoal::Advance(UserMilestone& goal, float hcp, DateTime now)
{
    if (!goal.BestProgress || !(goal.IsGoalBetter() ? hcp > *goal.BestProgress : hcp < *goal.BestProgress))
        return false;
    goal.BestProgress = hcp;
    if (goal.IsTargetAchieved() && !goal.IsCompleted())
        goal.CompletedAt = now;
    return true;
}

}
