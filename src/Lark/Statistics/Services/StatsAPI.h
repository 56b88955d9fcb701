#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string_view>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Statistics/Model/StatsFilter.h"

namespace Lark::Statistics {
struct StatsList;
}

// Fetches the statistics of any user. Answers are shared for an hour, and dropped at sign-out. A success always has a list.
namespace Lark::Statistics::StatsAPI {

using Fetch = Task<Result<std::shared_ptr<StatsList const>>>;

// The labels of the five ranges of a first putt, in metres and in feet.
inline constexpr std::array<std::string_view, 5> PuttLengthMetric{"< 1", "1-2", "2-4", "4-8", "8+"};
inline constexpr std::array<std::string_view, 5> PuttLengthImperial{"< 3", "3-6", "6-13", "13-26", "26+"};

Fetch FetchUserStatsById(int64_t userId, StatsFilter const& filter = {}, bool forceRefresh = false);
Fetch FetchRoundStatsById(int64_t userId, int64_t roundId, bool forceRefresh = false);
Fetch FetchCourseStatsById(int64_t userId, int64_t courseId, bool forceRefresh = false); // Has a record for each hole.
Fetch FetchUserMonthlyStatsById(int64_t userId, bool forceRefresh = false); // This month first.

// Drops what FetchUserStatsById has cached for the user, under every filter.
void InvalidateUserStats(int64_t userId);
void Clear();

}
