/*
 * Looks up records in a server answer and gives the lower-case names of two enums. The lookups
 * compare the names of StatsListType with the text in each record, so that table and the server's
 * words have to agree.
 */
#include "Lark/Statistics/Model/StatsList.h"

#include <algorithm>
#include <functional>
#include <set>

#include "Core/EnumNames.h"
#include "Core/Text.h"

namespace Lark::Statistics {

// The argument only selects the overload; its value isn't used.
EnumNames const& NamesOf(StatsListType)
{
    static EnumNames const names{
        {"all", StatsListType::All},
        {"last", StatsListType::Last},
        {"season", StatsListType::Season},
    };
    return names;
}

EnumNames const& NamesOf(StatsDataType)
{
    static EnumNames const names{
        {"profile", StatsDataType::Profile},
        {"round", StatsDataType::Round},
        {"course", StatsDataType::Course},
        {"goals", StatsDataType::Goals},
        {"categories", StatsDataType::Categories},
        {"compare", StatsDataType::Compare},
    };
    return names;
}

StatsObject const* StatsList::GetByTypeGroupAndPath(
    StatsListType type, std::string_view group, std::string_view path) const
{
    auto const typeText = EnumText(type);
    auto const found = std::ranges::find_if(Records, [&](StatsObject const& record) {
        return record.Type == typeText && (Text::IsBlank(group) || record.Group == group)
            && (Text::IsBlank(path) || record.Path == path);
    });
    // Points into Records, so it lasts only as long as they stay unchanged.
    return found == Records.end() ? nullptr : &*found;
}

std::vector<std::string> StatsList::GetSeasons() const
{
    // Drops repeated years and sorts as text, which puts four-digit years in the right order,
    // latest first.
    std::set<std::string, std::greater<>> seasons;
    for (auto const& record : Records) {
        if (record.Type == EnumText(StatsListType::Season) && record.Group != "0")
            seasons.insert(record.Group);
    }
    return {seasons.begin(), seasons.end()};
}

}
