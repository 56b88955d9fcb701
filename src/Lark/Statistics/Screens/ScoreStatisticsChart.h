#pragma once

#include "Lark/Statistics/Model/StatsObject.h"
#include "Stage/Component.h"

#include <vector>

namespace Lark::Stage {

class Label;

}

namespace Lark::Statistics {

// One column of the chart. Without holes it hides.
class RoundSummaryPercentageBar final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(int value, int total, int max);
    void SetupEmptyVisible();

private:
    Handle<Stage::Label> _percentageValue;
    Handle<Stage::Label> _valueText;
    Handle<Stage::Node> _bar;
    float _maxBarHeight = 300;
};

// How many holes ended in birdies, pars and so on, with fairways, greens and putts below: UI/Results/ScoreChart.
class ScoreStatisticsChart final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(StatsObject const& stats);
    void Reset() { Setup({}); }

private:
    std::vector<Handle<RoundSummaryPercentageBar>> _bars; // From the hole in one to no result.
    Handle<Stage::Label> _fairWayHits;
    Handle<Stage::Label> _greenHits;
    Handle<Stage::Label> _putts;
    Handle<Stage::Label> _puttPerHoles;
};

}
