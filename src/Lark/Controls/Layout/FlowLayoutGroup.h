#pragma once

#include "Stage/Layout/LayoutGroups.h"

namespace Lark::Controls {

// Places its children like words: from the left, each at its preferred size, in as many lines as it takes.
class FlowLayoutGroup final : public Stage::LayoutGroup {
public:
    static MemberTable const& Members();

    void CalculateLayoutHorizontal() override;
    void CalculateLayoutVertical() override;
    void SetLayoutHorizontal() override;
    void SetLayoutVertical() override;

private:
    float _spacing = 0;
    std::vector<int> _lines; // For each child.
    float _lineHeight = 0;
};

}
