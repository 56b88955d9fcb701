#pragma once

#include <vector>

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Play/Screens/Entry/HoleColumn.h"
#include "Stage/Component.h"
#include "Stage/ControlEvent.h"

namespace Lark::Stage {

class SnapPager;

}

namespace Lark::Play {

// The holes of a round as columns to swipe through. The one in the middle is the current hole.
class HoleScoresController final : public Stage::Component {
public:
    static MemberTable const& Members();

    // As soon as the pager heads for a hole, so that a quick tap after a swipe doesn't enter the former one.
    Stage::ControlEvent<int> OnHoleSelected;

    // Keeps its place unless the holes have changed. Without the round's course it has no columns.
    void Setup(Game::GameEvent const& game, Game::EventRound const& round, int currentHole);
    void SetScores(std::vector<ScoreCells> const& rows, bool playingRudev);
    // A hole that the round doesn't have stands for its first.
    void SetToHole(int holeNumber);
    void JumpToHole(int holeNumber);

private:
    int IndexOf(int holeNumber) const;
    void OnPanelChanged_SelectHole(int selectedPanel);

    Handle<Stage::SnapPager> _scroll;
    Handle<HoleColumn> _holeColumn;
    std::vector<Handle<HoleColumn>> _columns;
};

}
