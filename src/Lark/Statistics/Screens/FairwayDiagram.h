#pragma once

#include <array>
#include <string>
#include <vector>

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Statistics {

// Where the tee shots went, as bars to the left, straight ahead and to the right.
class FairwayDiagram final : public Stage::Component {
public:
    struct Options {
        bool Immediate = false; // Otherwise the bars grow.
        bool CombineLabels = false; // Each share has its name before it.
    };

    static MemberTable const& Members();

    void SetValues(float left, float center, float right, Options options); // Only their shares of the sum count.
    void SetEmpty();

private:
    void OnCreate() override;
    void ShowBars(float progress);
    std::string WithName(size_t side, std::string const& value) const;

    // These four are for left, centre and right.
    std::vector<Handle<Stage::Node>> _bars;
    std::vector<Handle<Stage::Label>> _labels; // May be empty.
    std::array<float, 3> _fullSizes{};
    std::array<float, 3> _shares{};

    float _animationSpeed = 1; // Seconds.
    bool _combineLabels = false;
    Stage::TweenSlot _growth;
};

}
