#pragma once

#include "Stage/Component.h"

#include <optional>
#include <vector>

namespace Lark::Stage {
class Label;
}

namespace Lark::Statistics {

// Bars that grow from the middle: to the left for a good value, to the right for a bad one.
class Stats2WayBarChart final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetValues(std::vector<std::optional<float>> const& values, bool hasPlusSign); // A missing one has no bar.

private:
    void SetGraphBar(size_t index, std::optional<float> value);

    std::vector<Handle<Stage::Label>> _valueTexts;
    std::vector<Handle<Stage::Node>> _goodValueBars;
    std::vector<Handle<Stage::Node>> _badValueBars;
    float _goodValueMax = 0; // The value at which the good bar is full.
    float _badValueMax = 0;
    float _minValueForBar = 0.01f;
};

}
