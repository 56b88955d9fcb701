#pragma once

#include "Lark/Statistics/Model/Head2Head.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {
class Box;
class Label;
}

namespace Lark::Statistics {

// A statistic of two golfers, with a marker under the better value.
class StatsLBRow final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Head2Head::Row const& row, bool showBG, bool animated);

private:
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _leftValue;
    Handle<Stage::Label> _rightValue;
    Handle<Stage::Node> _indicator;
    Handle<Stage::Box> _background;
    Handle<Stage::Node> _divider;
    float _indicatorDistance = 385;
    float _animDuration = 0.5f;
    Stage::TweenSlot _slide;
};

}
