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

// A count of a round in a half ring, which is half full at the goal's norm, and a second value below it.
class RSDoubleStatsGridWidget final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(ComparisonStat const& targetStat, std::optional<float> ownStat, std::optional<float> secondStat,
        bool hasTarget);

private:
    Handle<Stage::Arc> _gaugeImage;
    Handle<Stage::Label> _gaugeValue;
    Handle<Stage::Label> _target;
    Handle<Stage::Node> _targetMarker;
    Handle<Stage::Label> _secondValueText;
    float _gaugeMin = 0.11f;
    Stage::TweenSlot _fill;
};

}
