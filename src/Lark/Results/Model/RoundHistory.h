#pragma once

#include "Lark/Results/Model/LegacyRoundObject.h"

#include <vector>

// How a golfer's rounds are arranged in the history.
namespace Lark::Results::RoundHistory {

using Rounds = std::vector<LegacyRoundPtr>;

struct Month {
    DateTime FirstDay;
    RoundHistory::Rounds Rounds; // In the order of the list.
};

struct Sections {
    Rounds Upcoming;
    std::vector<Month> Months; // The newest first.
};

// Not completed, and on a later day than today.
bool IsUpcoming(LegacyRoundObject const& round, DateTime now);

// Leaves out rounds without a name or a real date.
Sections Split(Rounds const& rounds, DateTime now);

// Whether deleting it only takes it out of that golfer's history: it has been played, and isn't theirs to delete. The
// rounds of an event are deleted on its pages.
bool IsOnlyHidden(LegacyRoundObject const& round, int64_t userId);

// Whether a round goes with the one that the golfer has deleted: else a tournament goes as a whole.
bool IsDeletedWith(LegacyRoundObject const& round, LegacyRoundObject const& deleted, int64_t userId);

}
