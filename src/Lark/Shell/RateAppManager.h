#pragma once

#include <cstdint>
#include <functional>

#include "Core/Error.h"
#include "Core/Task.h"

// Decides whether a golfer is asked to rate the application: after a full round that was no competition, with some
// rounds this year, and not too often.
namespace Lark::Shell::RateAppManager {

struct RoundCounts {
    int Total = 0;
    int ThisYear = 0;
};
// Set by who knows the rounds of a user. Nobody is asked without it.
extern std::function<Task<RoundCounts>(int64_t userId)> GetRoundCounts;

void SetConditions(bool is18Holes, int64_t competitionId); // When a round ends.
Task<ErrorPtr> GetShowRateAppError(); // None when the question may be asked.
Task<bool> TryOpen(); // True when it was asked.

}
