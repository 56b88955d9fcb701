#pragma once

#include "Lark/Statistics/Model/UserMilestone.h"
#include "Stage/Component.h"

namespace Lark::Controls {
class PieChart;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Statistics {

// How far the handicap has come towards the goal, now and at its best.
class StatsGoalsHCPWidget final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(UserMilestone const& goal, float currentHcp);

private:
    Handle<Controls::PieChart> _pieChart;
    Handle<Stage::Label> _chartValue;
    Handle<Stage::Label> _chartCaption;
    Handle<Stage::Label> _startText;
    Handle<Stage::Label> _currentText;
    Handle<Stage::Label> _bestText;
    Handle<Stage::Label> _goalText;
    Handle<Stage::Label> _flavorText;
    Handle<Stage::Node> _newGoalButton;
};

}
