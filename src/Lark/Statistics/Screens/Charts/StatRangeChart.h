#pragma once

#include "Lark/Statistics/Model/ComparisonData.h"
#include "Stage/Color.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

#include <optional>
#include <string>

namespace Lark::Stage {
class Box;
class Label;
}

namespace Lark::Statistics {

// A value within the range that is typical for a handicap. The average is in the middle, the better side at the right.
class StatRangeChart final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(ComparisonStat const& stat, std::optional<float> value);
    void Reset();

private:
    void SetAverageValue(float average);
    void SetPosition(float position);
    void SetColors(float position);
    std::string ToText(float value) const;

    Handle<Stage::Label> _averageValue;
    Handle<Stage::Label> _myValue;
    Handle<Stage::Box> _marker;
    Stage::Color _badColor;
    Stage::Color _neutralColor;
    Stage::Color _goodColor;
    float _tweenTime = 0.2f;

    ComparisonStat _stat;
    std::optional<float> _currentAverage; // As it shows.
    Stage::TweenSlot _averageTween;
    Stage::TweenSlot _positionTween;
};

}
