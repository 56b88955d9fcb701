#pragma once

#include "Core/DateTime.h"
#include "Lark/Statistics/Model/UserMilestone.h"

#include <cstdint>

namespace Lark::Statistics {

// The rules of a handicap goal. Handicaps have the stored sign, so a larger one is better.
namespace HandicapGoal {

// A goal that isn't saved yet, a fifth better than the handicap.
UserMilestone Suggest(int64_t userId, float hcp, DateTime now);

// 0 at the start, 1 at the target, and beyond these where the handicap is. A goal without a way to go is at 1 or 0.
float Progress(UserMilestone const& goal, float hcp);

// Records the handicap if it is the best so far, and completes the goal when that reaches it. True if it has changed.
bool Advance(UserMilestone& goal, float hcp, DateTime now);

}

}
