#pragma once

#include <vector>

#include "Lark/Statistics/Model/ComparisonData.h"

// The norms that a golfer's statistics are compared with. Handicaps have the ordinary sign: negate a stored one.
namespace Lark::Statistics::ComparisonGroupManager {

// From resources/ComparisonGroupManager.json. Empty when that can't be read.
std::vector<ComparisonData> const& Groups();

ComparisonData GetGroupByOrder(int order); // All zero when there is no such group.
ComparisonData GetGroupByHcp(float hcp);   // The first group when none matches.

// By formula, for any handicap. It has no number, no range and no rounds per year.
ComparisonData GetExactByHcp(float hcp);

ComparisonStat GetStrokesPerRound(float hcp);
ComparisonStat GetFHR(float hcp); // Fairways hit.
ComparisonStat GetGHR(float hcp); // Greens hit in regulation.
ComparisonStat GetPuttsPerRound(float hcp);
ComparisonStat GetUpDowns(float hcp);
ComparisonStat GetPenalties(float hcp);

}
