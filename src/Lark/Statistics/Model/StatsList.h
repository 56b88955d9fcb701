#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Lark/Statistics/Model/StatsObject.h"

namespace Lark::Statistics {

enum class StatsListType { All = 0, Last = 1, Season = 2 };

// What a screen or widget of statistics shows.
enum class StatsDataType { Profile = 0, Round = 1, Course = 2, Goals = 3, Categories = 4, Compare = 5 };

// In lower case, as records and routes have them.
EnumNames const& NamesOf(StatsListType);
EnumNames const& NamesOf(StatsDataType);

// The records of one answer, in the server's order.
struct StatsList {
    std::vector<StatsObject> Records;

    // The first that matches, or null. A blank group or path matches any.
    StatsObject const* GetByTypeGroupAndPath(
        StatsListType type, std::string_view group = {}, std::string_view path = {}) const;

    // The years that have a record, the latest first.
    std::vector<std::string> GetSeasons() const;
};

using StatsListPtr = std::shared_ptr<StatsList const>;

}
