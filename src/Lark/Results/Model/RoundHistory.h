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

// Whether a round goes with the deleted one: a tournament is deleted as a whole.
bool IsDeletedWith(LegacyRoundObject const& round, LegacyRoundObject const& deleted);

}
