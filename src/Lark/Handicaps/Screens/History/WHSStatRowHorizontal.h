#pragma once

#include <functional>

#include "Lark/Handicaps/Model/WHSRecords.h"
#include "Lark/Handicaps/Screens/History/WHSStatRow.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Handicaps {

// A round with all its values, in the table for a phone on its side: UI/Handicaps/History/WideRow.
class WHSStatRowHorizontal final : public WHSStatRow {
public:
    static MemberTable const& Members();

    void Setup(WHSRound const& round, int number, std::function<void()> openScorecard);

private:
    void OnClick_ViewGame() { _openScorecard(); }

    Handle<Stage::Label> _holes;
    Handle<Stage::Label> _crAndSlope;
    Handle<Stage::Label> _courseHCP;
    Handle<Stage::Label> _strokes; // Beside the points.
    Handle<Stage::Label> _pcc;
    Handle<Stage::Label> _adjustment;
    std::function<void()> _openScorecard;
};

}
