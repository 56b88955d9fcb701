#pragma once

#include "Stage/Component.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Handicaps {

// The current index, and how it has changed in twelve months.
class WHSHistoryHeader final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup();

private:
    Handle<Stage::Label> _currentHandicap;
    Handle<Stage::Label> _handicapDelta;
    Handle<Stage::Node> _positiveTrendIcon;
    Handle<Stage::Node> _negativeTrendIcon;
};

}
