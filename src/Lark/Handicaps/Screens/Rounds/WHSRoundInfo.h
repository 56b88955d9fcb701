#pragma once

#include "Lark/Handicaps/Screens/HandicapSheet.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Handicaps {

// A sheet with the federation's rules for handicap rounds.
class WHSRoundInfo final : public HandicapSheet {
public:
    static MemberTable const& Members();

    static void Open();

private:
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _info;
    Handle<Stage::Node> _ruleTemplate;
    Handle<Stage::Node> _rulesContainer;
};

}
