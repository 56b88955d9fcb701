#pragma once

#include "Lark/Statistics/Model/ComparisonData.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

#include <optional>
#include <string_view>

namespace Lark::Stage {
class Arc;
class Label;
}

namespace Lark::Statistics {

// A statistic against the norm of the user's goal, as a ring that is half full at the norm.
class StatsGridWidget final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::string_view titleTerm, std::optional<float> ownStat, ComparisonStat const& targetStat);

private:
    Handle<Stage::Label> _title;
    Handle<Stage::Arc> _gaugeImage;
    Handle<Stage::Label> _gaugeValue;
    Handle<Stage::Label> _gaugeTarget;
    Stage::TweenSlot _fill;
};

}
