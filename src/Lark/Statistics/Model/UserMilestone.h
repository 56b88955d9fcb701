#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "Core/DateTime.h"
#include "Core/Record.h"

namespace Lark::Statistics {

namespace MilestoneTypes {
inline constexpr char HcpGoal[] = "HCP_GOAL";
}

// A kind of milestone.
struct Milestone {
    int64_t Id = 0;
    std::string Type;
    std::optional<float> TargetValue;

    bool IsValid() const;
    std::string ToString() const;

    static MemberTable const& Members();
};

// A user's handicap goal. Handicaps have the stored sign: 18 is -18, so a larger value is a better one.
struct UserMilestone {
    int64_t Id = 0; // 0 until the server has created it.
    int64_t UserId = 0;
    Statistics::Milestone Milestone;
    DateTime StartedAt;
    std::optional<DateTime> CompletedAt;
    std::optional<float> Progress;
    std::optional<float> StartProgress; // The handicap when the goal was set.
    std::optional<float> BestProgress;  // The best one since.
    std::optional<float> CustomTargetValue;

    bool IsValid() const;
    bool IsGoalBetter() const; // Than the start.
    bool IsTargetAchieved() const;
    bool IsCompleted() const { return CompletedAt.has_value(); }
    std::string ToString() const;

    static MemberTable const& Members();
};

using UserMilestonePtr = std::shared_ptr<UserMilestone>;

}
