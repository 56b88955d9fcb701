/*
 * Breaks children into lines in the horizontal pass and stacks those lines in the vertical one.
 * The horizontal placement must come first: it fills _lines, from which the height and the
 * vertical positions are derived. All lines share the height of the tallest child.
 */
#include "Lark/Controls/Layout/FlowLayoutGroup.h"

#include <algorithm>

#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

namespace Layout = Stage::Layout;

void FlowLayoutGroup::CalculateLayoutHorizontal()
{
    LayoutGroup::CalculateLayoutHorizontal();
    SetTotals(0, {.Min = 0, .Preferred = 0, .Flexible = 1});
}

void FlowLayoutGroup::SetLayoutHorizontal()
{
    float const room = GetNode()->Width() - Padding().Horizontal();
    float x = 0;
    int line = 0;
    _lines.clear();
    for (auto const child : LayoutChildren()) {
        float const width = std::min(Layout::PreferredSize(child, 0), room);
        // The first child of a line never wraps, so no line stays empty. With a room of 100 and
        // spacing 10, widths 60 and 40 need 110 and take two lines.
        if (x > 0 && x + width > room) {
            x = 0;
            ++line;
        }
        PlaceChild(child, 0, Padding().Left + x, width);
        _lines.push_back(line);
        x += width + _spacing;
    }
}

void FlowLayoutGroup::CalculateLayoutVertical()
{
    _lines.resize(LayoutChildren().size());
    _lineHeight = 0;
    for (auto const child : LayoutChildren())
        _lineHeight = std::max(_lineHeight, Layout::PreferredSize(child, 1));
    // Line numbers start at 0, so the last one counts the lines above it. Three lines of 40 with
    // spacing 10 take 2 * 50 + 40 = 140 plus padding.
    float const above = _lines.empty() ? 0 : float(_lines.back()) * (_lineHeight + _spacing);
    float const height = Padding().Vertical() + above + _lineHeight;
    SetTotals(1, {.Min = height, .Preferred = height});
}

void FlowLayoutGroup::SetLayoutVertical()
{
    for (size_t i = 0; i < _lines.size(); ++i)
        PlaceChild(LayoutChildren()[i], 1, Padding().Top + float(_lines[i]) * (_lineHeight + _spacing), _lineHeight);
}

MemberTable const& FlowLayoutGroup::Members()
{
    static auto const table = MemberTable::Of<FlowLayoutGroup, LayoutGroup>({
        Field<&FlowLayoutGroup::_spacing>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<FlowLayoutGroup>("FlowLayoutGroup");

}
