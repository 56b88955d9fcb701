/*
 * Chooses colours and sprites for achievements from data that is read once from a packaged JSON
 * resource. A lookup finds the entry for a category or type, picks the item for the level and
 * falls back to a default when that yields nothing. Missing entries, short lists and empty names
 * all pass through these same steps, so callers need no special cases. The tables at the end list
 * the names and fields of the records.
 */
#include "Lark/Achievements/Model/AchievementsData.h"

#include <algorithm>

#include "Core/Json.h"
#include "Core/MemberTable.h"
#include "Stage/Resources.h"

namespace Lark::Achievements {

using namespace Stage;

namespace {

// Levels count from 1 and indexes from 0. In a list of three, level 2 gives index 1, level 9 is
// clamped to index 2 and level 0 to index 0.
template<typename T>
T OfLevel(std::vector<T> const& items, int level)
{
    // An empty list must be caught first, since std::clamp is undefined when its upper bound, here
    // 0, lies below its lower bound of 1.
    return items.empty() ? T() : items[std::size_t(std::clamp(level, 1, int(items.size())) - 1)];
}

// An empty name means that the data sets none. When the fallback is empty as well, the result is
// null and nothing is loaded.
SpritePtr LoadSprite(std::string const& name, std::string const& fallback)
{
    auto const& chosen = name.empty() ? fallback : name;
    return chosen.empty() ? nullptr : Sprites::Load(chosen);
}

// Text that can't be parsed as a colour gives black.
Color ToColor(std::string const& text) { return Color::Parse(text).value_or(Color::Black()); }

}

AchievementsData const& AchievementsData::Packaged()
{
    // The file is read and parsed on the first call only. Later calls return the same object, so
    // references to it stay valid.
    static auto const data =
        Json::Read<AchievementsData>(Resources::Read(Resources::Find("AchievementsData.json"))).Value();
    return data;
}

AchievementCategoryDataObject AchievementsData::Find(AchievementCategory category) const
{
    // The first entry wins if a category is listed twice.
    auto const found = std::ranges::find(_achievementCategories, category, &AchievementCategoryDataObject::Category);
    return found == _achievementCategories.end() ? AchievementCategoryDataObject() : *found;
}

AchievementTypeDataObject AchievementsData::Find(AchievementType type) const
{
    auto const found = std::ranges::find(_achievementTypes, type, &AchievementTypeDataObject::Type);
    return found == _achievementTypes.end() ? AchievementTypeDataObject() : *found;
}

Gradient AchievementsData::GetCategoryGradient(AchievementCategory category) const
{
    // Find() returns a temporary, so the colours are kept in a local that the reference below can
    // bind to.
    auto const own = Find(category).Gradient;
    auto const& colors = own.empty() ? _defaultCategoryGradient : own;
    // Only the two ends count: of three colours the middle one is skipped, and a single colour
    // fills both ends.
    return colors.empty() ? Gradient() : Gradient(ToColor(colors.front()), ToColor(colors.back()));
}

Color AchievementsData::GetCategoryTextColor(AchievementCategory category) const
{
    auto const own = Find(category).TextColor;
    return ToColor(own.empty() ? _defaultCategoryTextColor : own);
}

SpritePtr AchievementsData::GetSprite(AchievementType type, std::optional<int> level) const
{
    // Without a level the name is empty and the default sprite is taken. The same happens for a
    // type without an entry, whose list of graphics is empty.
    return LoadSprite(level ? OfLevel(Find(type).ChipGraphics, *level).OpenSprite : "", _defaultTypeSprite);
}

SpritePtr AchievementsData::GetCategoryUnlockedSprite(Achievement const& achievement, int level) const
{
    // The type's own graphic goes before the category's. Both lists are clamped separately: with
    // one graphic for the type and three for the category, level 3 still takes the type's first
    // graphic if it names a sprite.
    return LoadSprite(OfLevel(Find(achievement.Type).ChipGraphics, level).OverwriteDefaultUnlockedSprite,
        OfLevel(Find(achievement.Category).UnlockedSprites, level));
}

SpritePtr AchievementsData::GetLockedSprite(AchievementType type, int level) const
{
    // Unlike the open sprite, the default here also depends on the level.
    return LoadSprite(
        OfLevel(Find(type).ChipGraphics, level).OverwriteDefaultLockedSprite, OfLevel(_defaultLockedSprites, level));
}

EnumNames const& NamesOf(AchievementProgressType)
{
    using enum AchievementProgressType;
    static EnumNames const names{
        {"None", None},
        {"OneTime", OneTime},
        {"Progression", Progression},
    };
    return names;
}

EnumNames const& NamesOf(AchievementProgressionOrder)
{
    using enum AchievementProgressionOrder;
    static EnumNames const names{
        {"Ascending", Ascending},
        {"Descending", Descending},
    };
    return names;
}

MemberTable const& AchievementChipGraphic::Members()
{
    static auto const table = MemberTable::Of<AchievementChipGraphic>({
        Field<&AchievementChipGraphic::OpenSprite>(),
        Field<&AchievementChipGraphic::OverwriteDefaultLockedSprite>(),
        Field<&AchievementChipGraphic::OverwriteDefaultUnlockedSprite>(),
    });
    return table;
}

MemberTable const& AchievementCategoryDataObject::Members()
{
    static auto const table = MemberTable::Of<AchievementCategoryDataObject>({
        Field<&AchievementCategoryDataObject::Category>(),
        Field<&AchievementCategoryDataObject::Gradient>(),
        Field<&AchievementCategoryDataObject::TextColor>(),
        Field<&AchievementCategoryDataObject::UnlockedSprites>(),
    });
    return table;
}

MemberTable const& AchievementTypeDataObject::Members()
{
    static auto const table = MemberTable::Of<AchievementTypeDataObject>({
        Field<&AchievementTypeDataObject::Type>(),
        Field<&AchievementTypeDataObject::ProgressType>(),
        Field<&AchievementTypeDataObject::ProgressionOrder>(),
        Field<&AchievementTypeDataObject::ChipGraphics>(),
    });
    return table;
}

// The table can name private fields because this function belongs to the class.
MemberTable const& AchievementsData::Members()
{
    static auto const table = MemberTable::Of<AchievementsData>({
        Field<&AchievementsData::_defaultCategoryGradient>(),
        Field<&AchievementsData::_defaultCategoryTextColor>(),
        Field<&AchievementsData::_defaultLockedSprites>(),
        Field<&AchievementsData::_achievementCategories>(),
        Field<&AchievementsData::_defaultTypeSprite>(),
        Field<&AchievementsData::_achievementTypes>(),
    });
    return table;
}

}
