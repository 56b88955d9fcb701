#pragma once

#include "Stage/Layout/Layout.h"

#include <vector>

namespace Lark::Stage {

enum class Alignment {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight
};
EnumNames const& NamesOf(Alignment);

// Places the active children of its node that don't ignore layout, in their order. Disabled, it leaves them where they
// are; enabling it lays them out again.
class LayoutGroup : public Component, public LayoutSource, public LayoutController {
public:
    static MemberTable const& Members();

    Edges const& Padding() const { return _padding; } // May be negative, like the spacing.
    void SetPadding(Edges const& padding);
    Alignment ChildAlignment() const { return _alignment; }
    void SetChildAlignment(Alignment alignment);

    void CalculateLayoutHorizontal() override;
    LayoutSize Sizes(int axis) const override { return _totals[axis]; }
    bool PlacesChildren() const override { return true; }

protected:
    void OnEnable() override { MarkForRebuild(); }
    void OnDisable() override { MarkForRebuild(); }
    void OnRectChanged() override;
    void MarkForRebuild();

    std::vector<Node*> const& LayoutChildren() const { return _children; } // As of the running pass.
    void SetTotals(int axis, LayoutSize totals) { _totals[axis] = totals; }
    // Where content of this size begins, counted from the left or upper edge.
    float StartOffset(int axis, float contentSize) const;
    float AlignmentShare(int axis) const; // 0 at the left or top, 1 at the right or bottom.
    // Places a child at a distance from the left or upper edge, and gives it a size.
    static void PlaceChild(Node* child, int axis, float position, float size);
    static void PlaceChild(Node* child, int axis, float position);

private:
    Edges _padding;
    Alignment _alignment = Alignment::UpperLeft;
    LayoutSize _totals[2];
    std::vector<Node*> _children;
};

// Children in one line.
class LinearLayoutGroup : public LayoutGroup {
public:
    static MemberTable const& Members();

    float Spacing() const { return _spacing; }
    void SetSpacing(float spacing);
    // Whether the group sets the children's sizes from what they ask for, and whether they share the space that is
    // left though none of them is flexible.
    void SetControlsChildren(bool width, bool height);
    void SetExpandsChildren(bool width, bool height);
    void SetReversed(bool isReversed);
    bool ControlsWidth() const { return _controls[0]; }
    bool ControlsHeight() const { return _controls[1]; }
    bool ExpandsWidth() const { return _expands[0]; }
    bool ExpandsHeight() const { return _expands[1]; }
    bool IsReversed() const { return _isReversed; }
    void SetControlsWidth(bool controls) { SetControlsChildren(controls, _controls[1]); }
    void SetControlsHeight(bool controls) { SetControlsChildren(_controls[0], controls); }
    void SetExpandsWidth(bool expands) { SetExpandsChildren(expands, _expands[1]); }
    void SetExpandsHeight(bool expands) { SetExpandsChildren(_expands[0], expands); }

    void CalculateLayoutHorizontal() override;
    void CalculateLayoutVertical() override { Calculate(1); }
    void SetLayoutHorizontal() override { Arrange(0); }
    void SetLayoutVertical() override { Arrange(1); }
    bool PlaceAlone(Node* child, int axis) override;

protected:
    explicit LinearLayoutGroup(int axis) : _axis(axis) {}

private:
    LayoutSize ChildSizes(Node* child, int axis) const;
    void Calculate(int axis);
    LayoutSize SumUp(int axis) const;
    void Arrange(int axis);
    void ArrangeAcross(Node* child, int axis);

    int _axis;
    float _spacing = 0;
    bool _controls[2] = {true, true};
    bool _expands[2] = {false, false};
    bool _isReversed = false;
    std::vector<LayoutSize> _childSizes[2]; // What the children asked for last...
    std::vector<float> _given;              // ...and got along the line.
};

class HorizontalLayoutGroup : public LinearLayoutGroup {
public:
    HorizontalLayoutGroup() : LinearLayoutGroup(0) {}
};

class VerticalLayoutGroup : public LinearLayoutGroup {
public:
    VerticalLayoutGroup() : LinearLayoutGroup(1) {}
};

// Cells of one size in rows and columns.
class GridLayoutGroup : public LayoutGroup {
public:
    static MemberTable const& Members();

    void SetCellSize(Vec2 size);
    Vec2 CellSize() const { return _cellSize; }
    void SetSpacing(Vec2 spacing);
    Vec2 Spacing() const { return _spacing; }
    int Columns() const { return _columns; }
    void SetColumns(int columns); // 0 = as many as fit.

    void CalculateLayoutHorizontal() override;
    void CalculateLayoutVertical() override;
    void SetLayoutHorizontal() override {}
    void SetLayoutVertical() override;

private:
    int ColumnsFor(float width) const;

    Vec2 _cellSize{100, 100};
    Vec2 _spacing;
    int _columns = 0;
};

}
