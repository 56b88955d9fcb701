#pragma once

#include "Lark/Handicaps/Model/HandicapHistory.h"
#include "Stage/Component.h"

namespace Lark::Controls {
class PieChart;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Handicaps {

// How many of the rounds were played to the handicap or better.
class WHSHistoryPieGraph final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(HandicapHistory::Rounds rounds); // At least one.

private:
    Handle<Controls::PieChart> _pieChart;
    Handle<Stage::Label> _totalRounds;
    Handle<Stage::Label> _roundsCaption;
    Handle<Stage::Label> _better;
    Handle<Stage::Label> _worse;
};

}
