#pragma once

#include "Lark/Statistics/Model/ComparisonData.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

#include <optional>

namespace Lark::Stage {

class Arc;
class Label;

}

namespace Lark::Statistics {

// One statistic of a round against its norm, in a half ring if it is a rate: UI/Statistics/Meter.
class RSStatsGridWidget final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(ComparisonStat const& target, std::optional<float> value, bool hasTarget);
    void SetupRateValue(std::optional<float> value) { Setup({.IsRate = true}, value, /*hasTarget=*/false); }

private:
    Handle<Stage::Node> _gauge;
    Handle<Stage::Arc> _fill;
    Handle<Stage::Node> _marker;
    Handle<Stage::Label> _value;
    Handle<Stage::Label> _target;
    Stage::TweenSlot _growth;
};

}
