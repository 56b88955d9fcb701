#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/DateTime.h"
#include "Core/EnumNames.h"
#include "Core/Record.h"

namespace Lark::Achievements {

// The names of these two are also parts of paths and terms.
enum class AchievementCategory {
    ACHIEVEMENT_CATEGORY_UNSPECIFIED,
    ACHIEVEMENT_CATEGORY_PERFORMANCE,
    ACHIEVEMENT_CATEGORY_MILESTONE,
};
EnumNames const& NamesOf(AchievementCategory);

enum class AchievementType {
    ACHIEVEMENT_TYPE_UNSPECIFIED,
    ACHIEVEMENT_TYPE_TOTAL_ROUNDS_PLAYED,
    ACHIEVEMENT_TYPE_TOTAL_ROUNDS_PLAYED_WITHIN_YEAR,
    ACHIEVEMENT_TYPE_TOTAL_COURSES_PLAYED,
    ACHIEVEMENT_TYPE_TOTAL_COUNTRIES_PLAYED,
    ACHIEVEMENT_TYPE_MEMBER_MEDAL,
    ACHIEVEMENT_TYPE_BREAK_110,
    ACHIEVEMENT_TYPE_BREAK_100,
    ACHIEVEMENT_TYPE_BREAK_90,
    ACHIEVEMENT_TYPE_BREAK_80,
    ACHIEVEMENT_TYPE_BREAK_70,
    ACHIEVEMENT_TYPE_BIRDIES_PER_ROUND,
    ACHIEVEMENT_TYPE_EAGLES,
    ACHIEVEMENT_TYPE_UNDER_PAR,
    ACHIEVEMENT_TYPE_HOLE_IN_ONE,
};
EnumNames const& NamesOf(AchievementType);

// The round in which something was reached. Empty when there is none.
struct AchievementContext {
    std::string GameId;
    std::string RoundId;

    static MemberTable const& Members();
};

struct AchievementLevel {
    int Level = 0; // From 1.
    int Target = 0;
    int Progress = 0;
    float Rarity = 0; // The percentage of golfers who have collected it.
    AchievementContext Context;
    std::optional<DateTime> UnlockedAt;
    std::optional<DateTime> CollectedAt;

    bool IsUnlocked() const { return UnlockedAt.has_value(); }
    bool IsCollected() const { return CollectedAt.has_value(); }
    std::string GetLocalizedRarity() const;

    static MemberTable const& Members();
};

// Something that a golfer reaches level by level. The server unlocks a level, and then the golfer collects it.
struct Achievement {
    std::string UserId;
    AchievementCategory Category{};
    AchievementType Type{};
    std::vector<AchievementLevel> Levels; // Ascending.
    bool IsHidden = false; // Until a level is unlocked.
    AchievementContext Context;

    bool HasUnlockedLevels() const;
    bool HasUncollectedLevels() const { return TryGetHighestUncollectedLevel() != nullptr; }
    bool HasCollectedLevels() const;

    // Null when there is no such level.
    AchievementLevel const* TryGetHighestUncollectedLevel() const;
    AchievementLevel const* TryGetNextLevelToUnlock() const;
    AchievementLevel const* GetLevel(int level) const;

    // These take the first level while none is unlocked. Without any levels they give 0 or null.
    int GetHighestUnlockedLevelIndex() const;
    int GetHighestUnlockedLevel() const;
    AchievementLevel const* GetHighestUnlockedLevelData() const;
    // Only for an achievement without uncollected levels.
    AchievementLevel const* GetHighestCollectedLevel() const { return GetHighestUnlockedLevelData(); }

    std::string GetLocalizedTitle() const;
    std::string GetLocalizedCategory() const;
    std::string GetLocalizedLevel(int level) const;
    std::string GetLocalizedHighestUnlockedLevel() const { return GetLocalizedLevel(GetHighestUnlockedLevel()); }
    std::string GetLocalizedDescription(AchievementLevel const* level) const; // Empty for null.

    static MemberTable const& Members();
};

struct FetchAllAchievementsResponse {
    std::vector<Achievement> Achievements; // One of each type.
    std::optional<float> Rank; // Among the top so many percent of all golfers.

    static MemberTable const& Members();
};
using UserAchievementsPtr = std::shared_ptr<FetchAllAchievementsResponse>;

}
