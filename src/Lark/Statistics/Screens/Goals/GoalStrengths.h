#pragma once

#include "Lark/Statistics/Model/ComparisonData.h"
#include "Lark/Statistics/Model/StatsObject.h"
#include "Stage/Component.h"

#include <optional>
#include <string_view>

namespace Lark::Statistics {

class StatsGridWidget;

// Sorts a golfer's statistics into those that meet the norms of the goal, those that don't, and those without a value.
class GoalStrengths final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(StatsObject const& record, ComparisonData const& norms);

private:
    void Place(std::string_view titleTerm, std::optional<float> value, ComparisonStat const& norm);

    Handle<StatsGridWidget> _gridElementWidget;
    Handle<Stage::Node> _strongContainer;
    Handle<Stage::Node> _weakContainer;
    Handle<Stage::Node> _noValueContainer;
    Handle<Stage::Node> _noStrengths;
    Handle<Stage::Node> _noWeaknesses;
    Handle<Stage::Node> _noRounds;
    Handle<Stage::Node> _rated; // Strengths and weaknesses.
    Handle<Stage::Node> _unrated;
};

}
