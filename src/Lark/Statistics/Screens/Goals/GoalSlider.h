#pragma once

#include "Stage/Component.h"

namespace Lark::Stage {
class Label;
class Slider;
}

namespace Lark::Statistics {

// Chooses a target handicap in tenths. Handicaps come and go with the stored sign; the slider has the ordinary one.
class GoalSlider final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(float target, float rangeAround);
    float Target() const { return float(-Tenths()) / 10; }

private:
    int Tenths() const;
    void On_GoalChanged();

    Handle<Stage::Slider> _hcpSlider;
    Handle<Stage::Label> _hcpGoal;
    Handle<Stage::Label> _hcpCurrent;
    int _previousTenths = 0;
};

}
