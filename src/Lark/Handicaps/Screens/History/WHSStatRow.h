#pragma once

#include <functional>

#include "Lark/Controls/Lists/RowList.h"
#include "Lark/Handicaps/Model/HandicapHistory.h"
#include "Lark/Handicaps/Model/WHSRecords.h"
#include "Stage/Component.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Handicaps {

// A round in the federation's list: UI/Handicaps/History/Row.
class WHSStatRow : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(WHSRound const& round, int number);

    // All rounds, with a divider below those that make up the index. `addRow` gets each round and its number.
    static Controls::RowList MakeRows(HandicapHistory::Rounds rounds, Handle<Stage::Node> const& divider,
        std::function<void(Controls::RowList&, WHSRound const&, int)> const& addRow);

protected:
    Handle<Stage::Label> _score; // The points, where the federation counts those.

private:
    Handle<Stage::Node> _backGround;
    Handle<Stage::Node> _numberCircle;
    Handle<Stage::Label> _number;
    Handle<Stage::Label> _name;
    Handle<Stage::Label> _date;
    Handle<Stage::Label> _scoreDiff;
    Handle<Stage::Label> _handicap;
};

}
