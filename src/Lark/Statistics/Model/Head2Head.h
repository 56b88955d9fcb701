#pragma once

#include "Lark/Statistics/Model/StatsObject.h"

#include <functional>
#include <string>
#include <vector>

namespace Lark::Statistics {

// Two golfers' statistics, row by row.
namespace Head2Head {

enum class Tab { Overview = 0, Scoring = 1, Accuracy = 2, ShortGame = 3 };
enum class Winner { None = 0, Left = 1, Right = -1 };

struct Row {
    std::string Term;
    std::string Left; // "N/A" without a value.
    std::string Right;
    Head2Head::Winner Winner = Winner::None; // Values that read the same have none.
    bool BeginsSection = false;
};

struct Options {
    bool ComparesRoundCounts = false; // They say nothing when a filter limits them.
    std::function<std::string(float)> DistanceText; // Of metres.
};

std::vector<Row> Compare(Tab tab, StatsObject const& left, StatsObject const& right, Options const& options);

}

}
