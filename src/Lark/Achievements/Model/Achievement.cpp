/*
 * Answers questions about an achievement from its list of levels: which is unlocked, which waits
 * to be collected, which comes next and what text describes it. The searches that yield a level
 * share one helper, and those for the highest or the next level rely on the list being ascending.
 * A level's state is read from its two optional times, so there are no flags to keep in step.
 * Texts are looked up under terms built from enum names, and the tables at the end list those
 * names and the fields of the records.
 */
#include "Lark/Achievements/Model/Achievement.h"

#include <algorithm>

#include "Core/MemberTable.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Achievements {

namespace Localization = Texts::ScriptLocalization;

namespace {

// Gives the first match in the direction of the iterators, or null. The result points into the
// caller's vector, so it must not be kept once that vector changes or goes away.
template<typename Iterator, typename Predicate>
AchievementLevel const* FindLevel(Iterator first, Iterator last, Predicate predicate)
{
    auto const found = std::find_if(first, last, predicate);
    // Dereferencing before taking the address turns even a reverse iterator into a plain pointer
    // to the element itself.
    return found == last ? nullptr : &*found;
}

}

std::string AchievementLevel::GetLocalizedRarity() const
{
    return Localization::Get("Achievement_HaveCollectedThis", "{0}% Have collected this", Rarity);
}

bool Achievement::HasUnlockedLevels() const { return std::ranges::any_of(Levels, &AchievementLevel::IsUnlocked); }

bool Achievement::HasCollectedLevels() const { return std::ranges::any_of(Levels, &AchievementLevel::IsCollected); }

// Searches from the end, so with level 1 collected, 2 and 3 unlocked and 4 still locked it gives
// level 3. Once that is collected, the next call gives level 2.
AchievementLevel const* Achievement::TryGetHighestUncollectedLevel() const
{
    return FindLevel(
        Levels.rbegin(), Levels.rend(), [](auto const& it) { return it.IsUnlocked() && !it.IsCollected(); });
}

// Searches from the start, so the first locked level in the list wins. Null means that no level is
// left to unlock, which includes an empty list.
AchievementLevel const* Achievement::TryGetNextLevelToUnlock() const
{
    return FindLevel(
        Levels.begin(), Levels.end(), [](auto const& it) { return !it.IsUnlocked() && !it.IsCollected(); });
}

// Compares the Level number and not the position, so level 1 is normally the element at index 0.
AchievementLevel const* Achievement::GetLevel(int level) const
{
    return FindLevel(Levels.begin(), Levels.end(), [level](auto const& it) { return it.Level == level; });
}

int Achievement::GetHighestUnlockedLevelIndex() const
{
    auto const level = FindLevel(Levels.rbegin(), Levels.rend(), [](auto const& it) { return it.IsUnlocked(); });
    // The pointer's distance from the start is a forward index although the search ran backwards:
    // with levels 1 and 2 of 3 unlocked it gives 1. A result of 0 can mean the first level, no
    // unlocked level or no levels at all.
    return level ? int(level - Levels.data()) : 0;
}

AchievementLevel const* Achievement::GetHighestUnlockedLevelData() const
{
    // The check for an empty list has to come first, because the index is 0 even then and there
    // would be no element to refer to.
    return Levels.empty() ? nullptr : &Levels[std::size_t(GetHighestUnlockedLevelIndex())];
}

int Achievement::GetHighestUnlockedLevel() const
{
    auto const level = GetHighestUnlockedLevelData();
    return level ? level->Level : 0;
}

// For ACHIEVEMENT_TYPE_EAGLES the term is ACHIEVEMENT_TYPE_EAGLES_Title, so renaming an entry in
// NamesOf() also changes the term that is looked up.
std::string Achievement::GetLocalizedTitle() const { return Localization::Get(EnumText(Type) + "_Title"); }

std::string Achievement::GetLocalizedCategory() const { return Localization::Get(EnumText(Category)); }

std::string Achievement::GetLocalizedLevel(int level) const
{
    // With one level or none a number would tell nothing, so the level argument is ignored.
    if (Levels.size() < 2)
        return Localization::Get("Achievement_OneTime");
    return Format::Text("{0} {1}", Localization::Get("Level"), level);
}

std::string Achievement::GetLocalizedDescription(AchievementLevel const* level) const
{
    if (!level)
        return {};
    auto const name = EnumText(Type);
    auto const singular = Localization::Get(name + "_Description", name);
    // Targets of 0 and 1 take the singular text. From 2 on the plural term is looked up, with the
    // singular text handed along as its fallback.
    auto const text = level->Target < 2 ? singular : Localization::Get(name + "_Description_Plural", singular);
    return Localization::InjectArgs(text, {level->Target});
}

// The parameter has no name because its type alone selects the overload. The list is built on the
// first call and shared afterwards.
EnumNames const& NamesOf(AchievementCategory)
{
    using enum AchievementCategory;
    static EnumNames const names{
        {"ACHIEVEMENT_CATEGORY_UNSPECIFIED", ACHIEVEMENT_CATEGORY_UNSPECIFIED},
        {"ACHIEVEMENT_CATEGORY_PERFORMANCE", ACHIEVEMENT_CATEGORY_PERFORMANCE},
        {"ACHIEVEMENT_CATEGORY_MILESTONE", ACHIEVEMENT_CATEGORY_MILESTONE},
    };
    return names;
}

// A new enumerator needs a row here too, as titles and descriptions are looked up by these names.
EnumNames const& NamesOf(AchievementType)
{
    using enum AchievementType;
    static EnumNames const names{
        {"ACHIEVEMENT_TYPE_UNSPECIFIED", ACHIEVEMENT_TYPE_UNSPECIFIED},
        {"ACHIEVEMENT_TYPE_TOTAL_ROUNDS_PLAYED", ACHIEVEMENT_TYPE_TOTAL_ROUNDS_PLAYED},
        {"ACHIEVEMENT_TYPE_TOTAL_ROUNDS_PLAYED_WITHIN_YEAR", ACHIEVEMENT_TYPE_TOTAL_ROUNDS_PLAYED_WITHIN_YEAR},
        {"ACHIEVEMENT_TYPE_TOTAL_COURSES_PLAYED", ACHIEVEMENT_TYPE_TOTAL_COURSES_PLAYED},
        {"ACHIEVEMENT_TYPE_TOTAL_COUNTRIES_PLAYED", ACHIEVEMENT_TYPE_TOTAL_COUNTRIES_PLAYED},
        {"ACHIEVEMENT_TYPE_MEMBER_MEDAL", ACHIEVEMENT_TYPE_MEMBER_MEDAL},
        {"ACHIEVEMENT_TYPE_BREAK_110", ACHIEVEMENT_TYPE_BREAK_110},
        {"ACHIEVEMENT_TYPE_BREAK_100", ACHIEVEMENT_TYPE_BREAK_100},
        {"ACHIEVEMENT_TYPE_BREAK_90", ACHIEVEMENT_TYPE_BREAK_90},
        {"ACHIEVEMENT_TYPE_BREAK_80", ACHIEVEMENT_TYPE_BREAK_80},
        {"ACHIEVEMENT_TYPE_BREAK_70", ACHIEVEMENT_TYPE_BREAK_70},
        {"ACHIEVEMENT_TYPE_BIRDIES_PER_ROUND", ACHIEVEMENT_TYPE_BIRDIES_PER_ROUND},
        {"ACHIEVEMENT_TYPE_EAGLES", ACHIEVEMENT_TYPE_EAGLES},
        {"ACHIEVEMENT_TYPE_UNDER_PAR", ACHIEVEMENT_TYPE_UNDER_PAR},
        {"ACHIEVEMENT_TYPE_HOLE_IN_ONE", ACHIEVEMENT_TYPE_HOLE_IN_ONE},
    };
    return names;
}

MemberTable const& AchievementContext::Members()
{
    static auto const table = MemberTable::Of<AchievementContext>({
        Field<&AchievementContext::GameId>(),
        Field<&AchievementContext::RoundId>(),
    });
    return table;
}

// Whether a level is unlocked or collected has no field of its own, since both follow from
// UnlockedAt and CollectedAt being set.
MemberTable const& AchievementLevel::Members()
{
    static auto const table = MemberTable::Of<AchievementLevel>({
        Field<&AchievementLevel::Level>(),
        Field<&AchievementLevel::Target>(),
        Field<&AchievementLevel::Progress>(),
        Field<&AchievementLevel::Rarity>(),
        Field<&AchievementLevel::Context>(),
        Field<&AchievementLevel::UnlockedAt>(),
        Field<&AchievementLevel::CollectedAt>(),
    });
    return table;
}

// Category and Type are marked AsText() here, while the tables for the packaged look list the same
// enums without it.
MemberTable const& Achievement::Members()
{
    static auto const table = MemberTable::Of<Achievement>({
        Field<&Achievement::UserId>(),
        Field<&Achievement::Category>().AsText(),
        Field<&Achievement::Type>().AsText(),
        Field<&Achievement::Levels>(),
        Field<&Achievement::IsHidden>(),
        Field<&Achievement::Context>(),
    });
    return table;
}

MemberTable const& FetchAllAchievementsResponse::Members()
{
    static auto const table = MemberTable::Of<FetchAllAchievementsResponse>({
        Field<&FetchAllAchievementsResponse::Achievements>(),
        Field<&FetchAllAchievementsResponse::Rank>(),
    });
    return table;
}

}
