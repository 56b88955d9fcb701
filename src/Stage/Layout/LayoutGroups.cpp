/*
 * Places the children of a node in a line or a grid. The horizontal calculation comes first and
 * gathers the children, and the later steps on both axes rely on that list. A group reports its
 * totals for the layout above, and once its own size is set it hands out positions through
 * PlaceChild. The linear group also remembers what each child asked for and got, by which
 * PlaceAlone decides whether a changed child can be refitted without its siblings.
 */
#include "Stage/Layout/LayoutGroups.h"

#include <algorithm>
#include <cmath>

namespace Lark::Stage {

// ---- LayoutGroup

void LayoutGroup::SetPadding(Edges const& padding)
{
    if (padding == _padding)
        return;
    _padding = padding;
    MarkForRebuild();
}

void LayoutGroup::SetChildAlignment(Alignment alignment)
{
    if (alignment == _alignment)
        return;
    _alignment = alignment;
    MarkForRebuild();
}

void LayoutGroup::MarkForRebuild() { Layout::MarkForRebuild(GetNode()); }

void LayoutGroup::OnRectChanged()
{
    // The running pass resizes groups itself; marking them then would cause round after round.
    if (!Layout::IsRunning())
        MarkForRebuild();
}

void LayoutGroup::CalculateLayoutHorizontal()
{
    // The list isn't gathered again for the vertical axis, so a group that overrides this has to
    // call it before using LayoutChildren.
    _children.clear();
    for (auto const& child : GetNode()->Children()) {
        if (!child->IsSelfActive())
            continue;
        bool const isIgnored =
            std::any_of(child->LayoutParts().begin(), child->LayoutParts().end(), [](Node::LayoutPart const& part) {
                return part.Source && part.Owner->IsEnabled() && part.Source->IgnoresLayout();
            });
        if (!isIgnored)
            _children.push_back(child.get());
    }
}

float LayoutGroup::AlignmentShare(int axis) const
{
    // The alignment counts row by row, three to a row. A value of 5 gives 5 % 3 = 2, so 1 across
    // (the right end), and 5 / 3 = 1, so 0.5 down (the middle).
    return float(axis == 0 ? int(_alignment) % 3 : int(_alignment) / 3) * 0.5f;
}

// contentSize excludes the padding. With a width of 100, padding of 10 on both sides and content
// of 40, the surplus is 40, and centred content starts at 10 + 20 = 30. A negative surplus lets
// centred content stick out evenly on both sides of the padded area.
float LayoutGroup::StartOffset(int axis, float contentSize) const
{
    auto const padding = axis == 0 ? _padding.Horizontal() : _padding.Vertical();
    auto const surplus = GetNode()->Size()[axis] - contentSize - padding;
    return (axis == 0 ? _padding.Left : _padding.Top) + surplus * AlignmentShare(axis);
}

// position runs from the left edge rightwards or from the top edge downwards. The other axis keeps
// its values.
void LayoutGroup::PlaceChild(Node* child, int axis, float position, float size)
{
    auto min = child->AnchorMin();
    auto max = child->AnchorMax();
    // Both anchors on one point make the size delta the size itself. Vertically that point is 1,
    // the top, as y grows upwards.
    min[axis] = max[axis] = axis == 0 ? 0.f : 1.f;
    auto sizeDelta = child->SizeDelta();
    sizeDelta[axis] = size;
    child->SetAnchors(min, max, sizeDelta);
    auto anchored = child->AnchoredPosition();
    auto const pivot = child->Pivot()[axis];
    // The anchored position is that of the pivot. At 10 from the top with height 20 and pivot 0.5,
    // it is -10 - 10 = -20.
    anchored[axis] = axis == 0 ? position + size * pivot : -position - size * (1 - pivot);
    child->SetAnchoredPosition(anchored);
}

void LayoutGroup::PlaceChild(Node* child, int axis, float position)
{
    // The size is read before the anchors move, so the child keeps it.
    PlaceChild(child, axis, position, child->Size()[axis]);
}

// ---- LinearLayoutGroup

void LinearLayoutGroup::SetSpacing(float spacing)
{
    if (spacing == _spacing)
        return;
    _spacing = spacing;
    MarkForRebuild();
}

void LinearLayoutGroup::SetControlsChildren(bool width, bool height)
{
    _controls[0] = width;
    _controls[1] = height;
    MarkForRebuild();
}

void LinearLayoutGroup::SetExpandsChildren(bool width, bool height)
{
    _expands[0] = width;
    _expands[1] = height;
    MarkForRebuild();
}

void LinearLayoutGroup::SetReversed(bool isReversed)
{
    _isReversed = isReversed;
    MarkForRebuild();
}

void LinearLayoutGroup::CalculateLayoutHorizontal()
{
    // Has to come first: Calculate measures the children gathered here.
    LayoutGroup::CalculateLayoutHorizontal();
    Calculate(0);
}

// What a child counts for in this group. A child whose size the group doesn't control counts with
// its present size.
LayoutSize LinearLayoutGroup::ChildSizes(Node* child, int axis) const
{
    LayoutSize sizes;
    if (_controls[axis]) {
        sizes.Min = Layout::MinSize(child, axis);
        sizes.Preferred = Layout::PreferredSize(child, axis);
        sizes.Flexible = Layout::FlexibleSize(child, axis);
        // Without any request the sizes would be 0 and the child would collapse, so its given size
        // stands in.
        if (!Layout::HasWish(child, axis))
            sizes.Min = sizes.Preferred = child->GivenSize()[axis];
    } else {
        sizes.Min = sizes.Preferred = child->Size()[axis];
        sizes.Flexible = 0;
    }
    if (_expands[axis])
        sizes.Flexible = std::max(sizes.Flexible, 1.f);
    return sizes;
}

void LinearLayoutGroup::Calculate(int axis)
{
    // Stays parallel to LayoutChildren; PlaceAlone finds a child's entry by its index.
    auto& known = _childSizes[axis];
    known.clear();
    for (auto const child : LayoutChildren())
        known.push_back(ChildSizes(child, axis));
    SetTotals(axis, SumUp(axis));
}

// Sums up along the group's axis and takes the largest across it. Three children of 30 with
// spacing 5 and padding 20 need 105 - 5 + 20 = 120 along the axis, and 30 + 20 = 50 across.
LayoutSize LinearLayoutGroup::SumUp(int axis) const
{
    auto const padding = axis == 0 ? Padding().Horizontal() : Padding().Vertical();
    LayoutSize totals{0, 0, 0};
    for (auto const& sizes : _childSizes[axis]) {
        if (axis == _axis) {
            totals.Min += sizes.Min + _spacing;
            totals.Preferred += sizes.Preferred + _spacing;
            totals.Flexible += sizes.Flexible;
        } else {
            totals.Min = std::max(totals.Min, sizes.Min);
            totals.Preferred = std::max(totals.Preferred, sizes.Preferred);
            totals.Flexible = std::max(totals.Flexible, sizes.Flexible);
        }
    }
    if (axis == _axis && !LayoutChildren().empty()) {
        totals.Min -= _spacing;
        totals.Preferred -= _spacing;
    }
    totals.Min = std::max(0.f, totals.Min + padding);
    totals.Preferred = std::max(totals.Min, totals.Preferred + padding);
    return totals;
}

bool LinearLayoutGroup::PlaceAlone(Node* child, int axis)
{
    auto const& children = LayoutChildren();
    auto const place = std::size_t(std::find(children.begin(), children.end(), child) - children.begin());
    // A child that isn't in the list gets the index past its end and is refused here, as is one
    // that has not been arranged yet.
    if (place >= _childSizes[axis].size() || (axis == _axis && place >= _given.size()))
        return false;
    auto const sizes = ChildSizes(child, axis);
    // The new request is stored before the comparison, because SumUp below has to see it.
    bool const asksTheSame = std::exchange(_childSizes[axis][place], sizes) == sizes;
    // Along the axis any change of size would move the siblings, so the child must also still have
    // the size it was left with.
    if (axis == _axis)
        return asksTheSame && child->Size()[axis] == _given[place];
    // Across, only the largest counts. With children of 40 and 60, the first may grow to 50 alone,
    // but at 70 the group's own request changes.
    if (!asksTheSame && !(SumUp(axis) == Sizes(axis)))
        return false;
    ArrangeAcross(child, axis);
    return true;
}

static bool FillsAcross(Node const& child, int axis)
{
    return std::any_of(child.LayoutParts().begin(), child.LayoutParts().end(), [axis](Node::LayoutPart const& part) {
        return part.Source && part.Owner->IsEnabled() && part.Source->FillsAcross(axis);
    });
}

void LinearLayoutGroup::ArrangeAcross(Node* child, int axis)
{
    auto const padding = axis == 0 ? Padding().Horizontal() : Padding().Vertical();
    auto const sizes = ChildSizes(child, axis);
    auto const inner = GetNode()->Size()[axis] - padding;
    // With 100 inside the padding, a preferred 60 gets 60, or 100 if the child is flexible or
    // fills. A minimum of 120 is kept and overflows.
    auto const given = std::max(
        sizes.Min, std::min(inner, sizes.Flexible > 0 || Stage::FillsAcross(*child, axis) ? inner : sizes.Preferred));
    if (_controls[axis])
        PlaceChild(child, axis, StartOffset(axis, given), given);
    else
        PlaceChild(child, axis, StartOffset(axis, child->Size()[axis]));
}

void LinearLayoutGroup::Arrange(int axis)
{
    auto const size = GetNode()->Size()[axis];
    auto const padding = axis == 0 ? Padding().Horizontal() : Padding().Vertical();

    if (axis != _axis) {
        for (auto const child : LayoutChildren())
            ArrangeAcross(child, axis);
        return;
    }

    // From the minimum towards the preferred sizes as far as there is space; the rest goes to who is flexible.
    auto const totals = Sizes(axis);
    auto const surplus = size - totals.Preferred;
    // With a size of 260, a preferred total of 200 and flexible shares of 3 in all, a unit is 20,
    // and a child with a share of 2 gets 40 extra.
    auto const flexibleUnit = surplus > 0 && totals.Flexible > 0 ? surplus / totals.Flexible : 0;
    // Between totals of 100 and 200, a size of 150 gives 0.5, so a child that asks for 20 to 60
    // gets 40. Equal totals would divide by zero and take 0, where minimum and preferred are the
    // same anyway.
    auto const share =
        totals.Min < totals.Preferred ? std::clamp((size - totals.Min) / (totals.Preferred - totals.Min), 0.f, 1.f) : 0;
    // Flexible children use up the surplus, which leaves nothing to align. Otherwise the padding
    // is taken off the content, as StartOffset adds it itself.
    auto position = flexibleUnit > 0 ? (axis == 0 ? Padding().Left : Padding().Top)
                                     : StartOffset(axis, Lerp(totals.Min, totals.Preferred, share) - padding);
    auto const& children = LayoutChildren();
    _given.resize(children.size());
    for (std::size_t i = 0; i < children.size(); ++i) {
        auto const index = _isReversed ? children.size() - 1 - i : i;
        auto const child = children[index];
        auto const sizes = ChildSizes(child, axis);
        auto const given = Lerp(sizes.Min, sizes.Preferred, share) + sizes.Flexible * flexibleUnit;
        if (_controls[axis])
            PlaceChild(child, axis, position, given);
        else
            PlaceChild(child, axis, position + (given - child->Size()[axis]) * AlignmentShare(axis));
        // Stored by the child's index, not by its place in a reversed line, since PlaceAlone looks
        // it up that way.
        _given[index] = child->Size()[axis];
        position += given + _spacing;
    }
}

// ---- GridLayoutGroup

void GridLayoutGroup::SetCellSize(Vec2 size)
{
    _cellSize = size;
    MarkForRebuild();
}

void GridLayoutGroup::SetSpacing(Vec2 spacing)
{
    _spacing = spacing;
    MarkForRebuild();
}

void GridLayoutGroup::SetColumns(int columns)
{
    // 0 means as many columns as fit the width.
    _columns = std::max(0, columns);
    MarkForRebuild();
}

int GridLayoutGroup::ColumnsFor(float width) const
{
    auto const count = int(LayoutChildren().size());
    if (_columns > 0)
        return _columns;
    auto const step = _cellSize.X + _spacing.X;
    // Cells without extent would divide by zero or less, so all go into one row.
    if (step <= 0)
        return std::max(1, count);
    // The last column needs no spacing after it, hence one is added to the width. With 310 wide,
    // padding 20, cells of 90 and spacing 10, this is 300 / 100 = 3; the small addition keeps
    // rounding from making it 2. At least one column remains, as callers divide by the result.
    return std::max(1, int(std::floor((width - Padding().Horizontal() + _spacing.X + 0.001f) / step)));
}

void GridLayoutGroup::CalculateLayoutHorizontal()
{
    LayoutGroup::CalculateLayoutHorizontal();
    auto const count = int(LayoutChildren().size());
    auto const widthOf = [&](int columns) {
        return Padding().Horizontal() + std::max(0.f, (_cellSize.X + _spacing.X) * float(columns) - _spacing.X);
    };
    // Aims at a square: 7 children prefer 3 columns. The minimum is a single column, or none
    // without children.
    auto const preferred = _columns > 0 ? _columns : int(std::ceil(std::sqrt(float(count))));
    SetTotals(0, {widthOf(_columns > 0 ? _columns : std::min(1, count)), widthOf(preferred), -1});
}

void GridLayoutGroup::CalculateLayoutVertical()
{
    // The width is final by now, so the number of columns, and from it the height, is known.
    auto const columns = ColumnsFor(GetNode()->Width());
    // Rounds up: 7 children in 3 columns make (7 + 2) / 3 = 3 rows.
    auto const rows = (int(LayoutChildren().size()) + columns - 1) / columns;
    auto const height = Padding().Vertical() + std::max(0.f, (_cellSize.Y + _spacing.Y) * float(rows) - _spacing.Y);
    SetTotals(1, {height, height, -1});
}

void GridLayoutGroup::SetLayoutVertical()
{
    auto const count = int(LayoutChildren().size());
    if (count == 0)
        return;
    auto const columns = ColumnsFor(GetNode()->Width());
    auto const rows = (count + columns - 1) / columns;
    // A single row that isn't full is aligned by the cells it has: 2 children in 5 columns are
    // centred as 2.
    auto const used = std::min(columns, count);
    auto const startX = StartOffset(0, (_cellSize.X + _spacing.X) * float(used) - _spacing.X);
    auto const startY = StartOffset(1, (_cellSize.Y + _spacing.Y) * float(rows) - _spacing.Y);
    for (int i = 0; i < count; ++i) {
        auto const child = LayoutChildren()[std::size_t(i)];
        // Fills row by row. With 3 columns, child 4 goes to column 1 of row 1, both counted from
        // 0.
        PlaceChild(child, 0, startX + (_cellSize.X + _spacing.X) * float(i % columns), _cellSize.X);
        PlaceChild(child, 1, startY + (_cellSize.Y + _spacing.Y) * float(i / columns), _cellSize.Y);
    }
}

}
