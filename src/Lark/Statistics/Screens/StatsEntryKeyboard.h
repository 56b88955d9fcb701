#pragma once

#include <optional>
#include <vector>

#include "Core/Event.h"
#include "Stage/ControlEvent.h"
#include "Lark/Statistics/Model/HoleStatsEntry.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;
class Toggle;

}

namespace Lark::Statistics {

class ChoiceStatEntry;
class StatButton;

enum class StatsEntryPage { FairwayStats = 0, GreenMiss = 1, PenaltyStats = 2 };

// Asks for the statistics of a hole on up to three pages, after its strokes have been entered. It stores nothing.
class StatsEntryKeyboard final : public Stage::Component {
public:
    static constexpr float LayoutMinSize = 1330;

    static MemberTable const& Members();

    void Setup(Game::HoleScore const& score, int par, CollectedStats collected);
    int Strokes() const { return _entry.Strokes(); }
    std::optional<Game::HoleScore> Tapped() const; // The score with its statistics so far, if any was chosen.

    Stage::ControlEvent<Game::HoleScore const&> OnEntered; // The score with its statistics.
    Stage::ControlEvent<> OnCancelled;

private:
    void OnCreate() override;
    void NextClicked();
    void BackClicked();
    void SetPage(StatsEntryPage page);
    bool IsLastPage() const;
    void ShowValues();

    std::vector<Handle<Stage::Node>> _pages;   // By StatsEntryPage.
    std::vector<Handle<StatButton>> _counters; // By StatCount.
    Handle<ChoiceStatEntry> _fairway;
    Handle<ChoiceStatEntry> _greenMiss;
    Handle<ChoiceStatEntry> _puttLength;
    Handle<Stage::Label> _puttLengthTitle;
    std::vector<Handle<Stage::Label>> _puttLengthLabels;
    Handle<Stage::Toggle> _upDownToggle;
    Handle<Stage::Toggle> _sandSaveToggle;
    Handle<Stage::Label> _nextLabel;

    HoleStatsEntry _entry;
    Game::HoleScore _offered; // What "Done" would store at once.
    StatsEntryPage _currentPage = StatsEntryPage::FairwayStats;
    bool _asksForGreenMiss = false; // That page lies on the way to the last one.
    Subscription _language;
};

}
