#pragma once

#include <string>

#include "Core/DateTime.h"
#include "Lark/Statistics/Model/UserMilestone.h"

namespace Lark::Statistics {

// A change of the golfer's index, and what it means for their goal. Handicaps have the stored sign: 18 is -18.
struct HandicapUpdate {
    float OldHcp = 0;
    float NewHcp = 0;
    Statistics::UserMilestonePtr Goal; // May be null.
    bool GoalAchieved = false; // By this very change.

    // Brings the goal's best index and its completion up to date. True if the goal has changed.
    bool UpdateMilestoneProgression(DateTime now);

    bool HasRisen() const { return NewHcp < OldHcp; } // As golfers say it: from 17 to 18.
    std::string ChangeText() const; // "-0.8" from 18 to 17.2.
    bool HasGoalRange() const { return Goal && Goal->StartProgress && Goal->CustomTargetValue; }
    float GoalProgress() const; // From 0 to 1.
    int DaysToGoal() const; // At least 1.
    std::string GoalText() const; // How long it took.
};

}
