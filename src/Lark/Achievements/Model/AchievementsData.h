#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Lark/Achievements/Model/Achievement.h"
#include "Stage/Color.h"
#include "Stage/Drawing/Gradient.h"
#include "Stage/Drawing/Sprite.h"

namespace Lark::Achievements {

enum class AchievementProgressType { None, OneTime, Progression };
EnumNames const& NamesOf(AchievementProgressType);

// Descending progress falls towards its target, as a best score does.
enum class AchievementProgressionOrder { Ascending, Descending };
EnumNames const& NamesOf(AchievementProgressionOrder);

// The badges of one level. Here and below, sprites are names in resources/pictures and colours are "#RRGGBB".
struct AchievementChipGraphic {
    std::string OpenSprite;
    std::string OverwriteDefaultLockedSprite;
    std::string OverwriteDefaultUnlockedSprite;

    static MemberTable const& Members();
};

struct AchievementCategoryDataObject {
    AchievementCategory Category{};
    std::vector<std::string> Gradient; // Its first and its last colour.
    std::string TextColor;
    std::vector<std::string> UnlockedSprites; // By level.

    static MemberTable const& Members();
};

struct AchievementTypeDataObject {
    AchievementType Type{};
    AchievementProgressType ProgressType{};
    AchievementProgressionOrder ProgressionOrder{};
    std::vector<AchievementChipGraphic> ChipGraphics; // By level.

    static MemberTable const& Members();
};

// How achievements look. A level outside a list takes the nearest entry.
class AchievementsData {
public:
    static AchievementsData const& Packaged(); // resources/AchievementsData.json

    Stage::Gradient GetCategoryGradient(AchievementCategory category) const;
    Stage::Color GetCategoryTextColor(AchievementCategory category) const;

    Stage::SpritePtr GetSprite(AchievementType type, std::optional<int> level = {}) const; // Of a collected level.
    Stage::SpritePtr GetCategoryUnlockedSprite(Achievement const& achievement, int level) const; // Ready to collect.
    Stage::SpritePtr GetLockedSprite(AchievementType type, int level) const;

    AchievementProgressType GetProgressType(AchievementType type) const { return Find(type).ProgressType; }
    AchievementProgressionOrder GetProgressionOrder(AchievementType type) const { return Find(type).ProgressionOrder; }

    static MemberTable const& Members();

private:
    // An empty entry when there is none.
    AchievementCategoryDataObject Find(AchievementCategory category) const;
    AchievementTypeDataObject Find(AchievementType type) const;

    std::vector<std::string> _defaultCategoryGradient;
    std::string _defaultCategoryTextColor;
    std::vector<std::string> _defaultLockedSprites;
    std::vector<AchievementCategoryDataObject> _achievementCategories;
    std::string _defaultTypeSprite;
    std::vector<AchievementTypeDataObject> _achievementTypes;
};

}
