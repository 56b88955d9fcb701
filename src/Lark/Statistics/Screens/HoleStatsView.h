#pragma once

#include <cstdint>
#include <vector>

#include "Core/Error.h"
#include "Core/Task.h"
#include "Lark/Courses/Model/Course.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Stage/Component.h"
#include "Stage/Input/Pointer.h"
#include "Stage/LatestLoad.h"

namespace Lark::GameSession {

class HoleNotesReminder;

}

namespace Lark::Controls {

class BottomSheet;
class PageState;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Statistics {

class FairwaysWidget;
class ScoreStatisticsChart;
class StatsWidgetBase;

// The user's own history on one hole of a course: a handle at the lower edge of a page, which pulls up a sheet. Put
// resources/UI/Statistics/HoleStats.xml over the page.
class HoleStatsView final : public Stage::Component, public Stage::DragHandler {
public:
    static MemberTable const& Members();

    void Init(int64_t courseId); // Closes the sheet, and loads the course and the statistics anew.
    void UpdateHole(int hole);
    bool Visible() const;
    void ToggleShow();
    void Hide();
    GameSession::HoleNotesReminder& Notes() const { return *_notes; }

    void OnDrag(Stage::PointerEvent& event) override;

private:
    Task<> LoadStats(bool forceRefresh);
    Task<> LoadCourse();
    void Reload();
    void RefreshUI();
    void PopulateStats(StatsObject const& record, int par);
    void OnClickInfo();

    Handle<Controls::BottomSheet> _sheet;
    Handle<GameSession::HoleNotesReminder> _notes;
    Handle<Controls::PageState> _state;
    Handle<Stage::Node> _infoButton;
    Handle<Stage::Label> _holeText;
    Handle<Stage::Label> _parText;
    Handle<Stage::Label> _hcpText;
    Handle<Stage::Label> _bestText;
    Handle<Stage::Label> _seasonBestText;
    Handle<Stage::Label> _averageText;
    Handle<Stage::Label> _rankText;
    Handle<Stage::Label> _playCountText;
    Handle<Stage::Label> _puttAverageText;
    Handle<Stage::Label> _scoreWithBunkerText;
    Handle<Stage::Label> _scoreWithoutBunkerText;
    Handle<Stage::Label> _penaltyAverageText;
    Handle<Stage::Label> _chipAverageText;
    Handle<FairwaysWidget> _fairwaysWidget;
    Handle<ScoreStatisticsChart> _scoreStatistics;
    std::vector<Handle<StatsWidgetBase>> _cards;
    float _dragThreshold = 80;

    int64_t _courseId = 0;
    int _hole = 1;
    Courses::CoursePtr _course;
    StatsListPtr _stats;
    ErrorPtr _failure; // Of the last load of either.
    Stage::LatestLoad _statsLoad{this};
    Stage::LatestLoad _courseLoad{this};
};

}
