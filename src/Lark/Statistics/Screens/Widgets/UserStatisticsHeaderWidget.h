#pragma once

#include "Core/Task.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

#include <cstdint>

namespace Lark::Stage {
class Label;
}

namespace Lark::Statistics {

// A golfer's average of the season beside that of the last ten rounds, whatever the page's filter.
class UserStatisticsHeaderWidget final : public Stage::Component {
public:
    static MemberTable const& Members();

    Task<> Setup(int64_t userId);

private:
    void Show(StatsListPtr const& stats);

    Handle<Stage::Label> _seasonAvg;
    Handle<Stage::Label> _last10Avg;
    Handle<Stage::Label> _trendArrow;
    Stage::LatestLoad _load{this};
};

}
