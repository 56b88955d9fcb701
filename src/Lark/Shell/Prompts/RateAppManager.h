#pragma once

#include <cstdint>

#include "Core/Error.h"
#include "Core/Task.h"

namespace Lark::Shell {

// Decides whether a golfer is asked to rate the application: after a full round that was no competition, with some
// rounds this year, and not too often. Whoever ends a round calls SetConditions, and TryOpen when nothing else is to show
// after it.
namespace RateAppManager {

struct RoundCounts {
    int Total = 0;
    int ThisYear = 0;
};

void SetConditions(bool is18Holes, int64_t competitionId); // When a round ends.
Task<ErrorPtr> GetShowRateAppError(); // Null when the question may be asked.
Task<bool> TryOpen(); // True when it was asked.

}

// Implemented by the service that knows how many rounds a user has played. Without it the user is never asked.
class IRoundCounts {
public:
    virtual ~IRoundCounts() = default;

    virtual Task<RateAppManager::RoundCounts> GetRoundCounts(int64_t userId) = 0;
};

}
