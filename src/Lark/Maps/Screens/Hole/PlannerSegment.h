#pragma once

#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Maps {

// One planned shot: a line between two points of the planner, and its length.
class PlannerSegment final : public Stage::Component {
public:
    static MemberTable const& Members();

    // The line keeps clear of each point's circle.
    void Show(Stage::Node const& from, Stage::Node const& to, double metres);
    void SlideLabelIntoView(Stage::Node const& from, Stage::Node const& to, float zoom);

private:
    Handle<Stage::Node> _line;
    Handle<Stage::Node> _mid;
    Handle<Stage::Label> _midText;
};

}
