#pragma once

#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/Statistics/Model/ComparisonData.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Lark::Controls {
class PageState;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Statistics {

class StatRangeChart;

// A golfer's statistics against the norms of a handicap group, which can be changed.
class HandicapGroupComparisonWidget final : public Stage::Component, public Controls::IWidget {
public:
    static MemberTable const& Members();

    // With the golfer's own group and latest season.
    void Setup(Api::UserObject const& user);
    // With these statistics, so without a choice of season.
    void Setup(StatsListPtr userStats, ComparisonData const& comparisonData);
    void Reset() override;

private:
    Task<> Load();
    void UpdateUI();
    void OnClick_OpenSeasonSelection();
    void OnClick_SelectGroup();

    Handle<Controls::PageState> _state;
    Handle<Stage::Label> _selectedGroup;
    Handle<Stage::Node> _seasonButton;
    Handle<Stage::Label> _season;
    Handle<StatRangeChart> _averageScore;
    Handle<StatRangeChart> _fairways;
    Handle<StatRangeChart> _greens;
    Handle<StatRangeChart> _upDowns;
    Handle<StatRangeChart> _penalties;
    Handle<StatRangeChart> _putts;
    Handle<StatRangeChart> _roundsPerYear;

    int64_t _userId = 0;
    StatsListPtr _userStats;
    ComparisonData _comparisonData;
    std::vector<std::string> _seasons; // The latest first.
    int _selectedSeason = 0; // 0 until they are known, and without any.
    Stage::LatestLoad _load{this};
};

}
