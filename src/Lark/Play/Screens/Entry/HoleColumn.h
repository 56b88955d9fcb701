#pragma once

#include <functional>
#include <vector>

#include "Lark/Game/Model/HoleScore.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Play {

// The strokes of one player on one hole, and what the format makes of them: UI/Play/Entry/Cell.
class ScoreObject final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::HoleScorePtr const& score, bool playingRudev); // Null leaves it blank.

private:
    Handle<Stage::Label> _score;
    Handle<Stage::Label> _netScore;
    Handle<Stage::Node> _isRudev;
};

// The scores of one row, and where the row is.
struct ScoreCells {
    Game::HoleScores Scores;
    float Top = 0; // From the top of the first row.
    float Height = 0;
};

// A hole's number, its par and a cell for each row: UI/Play/Entry/Column.
class HoleColumn final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(int holeNumber, int par, std::function<void(int)> onClickHole);
    void SetScores(std::vector<ScoreCells> const& rows, bool playingRudev);
    void SetSelected(bool isSelected);
    int HoleNumber() const { return _holeNumber; }

private:
    void OnClick_SelectHole() { _onClickAction(_holeNumber); }

    Handle<Stage::Label> _holeNumberText;
    Handle<Stage::Label> _parText;
    Handle<Stage::Node> _cells;
    Handle<ScoreObject> _cellTemplate;
    std::vector<Handle<ScoreObject>> _scoreObjects;
    int _holeNumber = 0;
    std::function<void(int)> _onClickAction;
};

}
