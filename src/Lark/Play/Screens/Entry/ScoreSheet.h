#pragma once

#include <vector>

#include "Lark/Play/Screens/Entry/ScoreEntryRow.h"
#include "Stage/Component.h"

namespace Lark::Play {

class HoleScoresController;
class ScoreEntryMatchPlayRow;

// The white sheet of score entry: the format, the group's rows, and the holes' cells in line with them.
class ScoreSheet final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Show(ScoreRowContext const& context);
    void ShowHole(int hole);
    void Clear(bool waitsForOrganizer = false); // Those who can't set up groups are told who does.

    float ContentHeight() const { return _contentHeight; }
    Stage::Node* FirstTile() const; // Null without rows.
    void EnterFirstScore();

private:
    void SetupFormats();
    void ShowRows();

    Handle<Stage::Label> _gameFormatMain;
    Handle<Stage::Label> _gameFormatSecond;
    Handle<Stage::Node> _toParTitle;
    Handle<Stage::Node> _playersTransform;
    Handle<Stage::Node> _matchesTransform;
    Handle<Stage::Node> _noPlayers;
    Handle<Stage::Node> _noGroup;
    Handle<ScoreEntryRow> _scoreEntryRow;
    Handle<ScoreEntryMatchPlayRow> _matchPlayScoreEntryRow;
    Handle<HoleScoresController> _holeScoresController;

    ScoreRowContext _context;
    std::vector<ScoreBlock> _blocks;
    std::vector<Handle<ScoreEntryRow>> _rows;
    std::vector<Handle<ScoreEntryMatchPlayRow>> _matches;
    float _contentHeight = 0;
};

}
