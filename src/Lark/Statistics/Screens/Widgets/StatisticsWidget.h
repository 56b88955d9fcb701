#pragma once

#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Controls/Layout/IProfileWidget.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

#include <cstdint>
#include <vector>

namespace Lark::Controls {
class PageState;
class UIPagingComponent;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Statistics {

class BestScore;
class ScoreStatisticsChart;
class StatsWidgetBase;

// The statistics on a profile or a course's page, as pages to swipe: UI/Statistics/Widgets/Statistics.
// No IWidget, since the profile's answer can outdate the figures.
class StatisticsWidget final : public Stage::Component, public Controls::IProfileWidget {
public:
    static MemberTable const& Members();

    // It hides without a golfer, for a business, and when the profile isn't public.
    void ShowProfile(Controls::ShownProfile const& shown) override;
    // For a course, with the golfer's statistics there. It hides without a round.
    void Setup(StatsListPtr const& stats, Api::UserObjectPtr const& profile, int64_t courseId);

private:
    void Reset();
    void SetProfile(Api::UserObject const& profile, int64_t courseId);
    Task<> Load();
    void Show(StatsListPtr const& stats);
    void ShowEmpty();
    void SetHeight(float height);
    StatsDataType Type() const { return _courseId > 0 ? StatsDataType::Course : StatsDataType::Profile; }
    Task<> OpenBest(int64_t roundId);

    void OnClick_Settings();
    void OnClick_Statistics();
    Task<> OnClick_ViewGameSeasonBest();
    Task<> OnClick_ViewGameAllTimeBest();

    Handle<Controls::PageState> _state;
    Handle<Controls::UIPagingComponent> _pagingComponent;
    Handle<Stage::Node> _settingsButton;
    Handle<Stage::Label> _playedRounds;
    Handle<Stage::Label> _averageShots;
    Handle<BestScore> _allTimeBest;
    Handle<BestScore> _seasonBest;
    Handle<Stage::Label> _chipsPerRound;
    Handle<Stage::Label> _sandsPerRound;
    Handle<Stage::Label> _penaltiesPerRound;
    Handle<ScoreStatisticsChart> _scoreChart;
    std::vector<Handle<StatsWidgetBase>> _cards;
    float _fullHeight = 0; // The card is only as tall as what it shows.
    float _failedHeight = 0;
    float _emptyHeight = 0;

    int64_t _userId = 0;
    int64_t _courseId = 0; // 0 on a profile.
    bool _tempUser = false;
    Stage::LatestLoad _load{this};
};

}
