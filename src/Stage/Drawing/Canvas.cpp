/*
 * Holds the settings that a subtree is drawn with: how a canvas fits the screen and is ordered,
 * the opacity and input of groups, and the clip rectangle of a mask. The setters store a value and
 * ask for a new draw, and DrawList reads the values while it walks the tree. Opacity and
 * interactability at a node are worked out by walking up its parents on each call, without a
 * cached result.
 */
#include "Stage/Drawing/Canvas.h"

#include "Stage/Drawing/Redraw.h"
#include "Stage/Scene.h"

namespace Lark::Stage {

// ---- Canvas

void Canvas::SetOverrideSorting(bool overridesSorting)
{
    _overridesSorting = overridesSorting;
    GetScene().RequestDraw();
}

void Canvas::SetSortingOrder(int order)
{
    _sortingOrder = order;
    GetScene().RequestDraw();
}

// Null when the topmost node has no canvas, even if a node in between has one. PixelsPerUnit then
// answers 1.
Canvas* Canvas::RootCanvas() const
{
    auto node = GetNode();
    while (node->Parent())
        node = node->Parent();
    return node->OwnCanvas();
}

float Canvas::PixelsPerUnit() const
{
    auto const root = RootCanvas();
    return root ? root->GetNode()->LocalScale().X : 1;
}

void Canvas::FitScreen()
{
    // An inactive one at the top of the scene is in a pool and keeps its place for where it goes next.
    if (!IsRoot() || !GetNode()->IsActiveInHierarchy())
        return;
    auto const& screen = GetScene().Screen();
    auto const width = float(std::max(1, screen.Width));
    auto const height = float(std::max(1, screen.Height));
    // Wide screens get borders at the sides rather than a lower canvas.
    bool const isTall = height / width >= 1.6f;
    // A screen of 1440 x 3200 is tall: the scale is 1440 / 1080 = 1.33 and the size 1080 x 2400
    // units. One of 1536 x 2048 is not: the scale is 2048 / 1920 = 1.07 and the size 1440 x 1920
    // units.
    auto const scale = isTall ? width / _referenceSize.X : height / _referenceSize.Y;
    auto const node = GetNode();
    node->SetPivot({0.5f, 0.5f});
    node->SetAnchoredPosition({width / 2, height / 2});
    node->SetLocalScale(scale);
    node->SetSize({width / scale, height / scale});
}

void Canvas::OnEnable()
{
    FitScreen();
    GetScene().RequestDraw();
}

void Canvas::OnDisable() { GetScene().RequestDraw(); }

// ---- CanvasGroup

void CanvasGroup::SetAlpha(float alpha)
{
    if (alpha == _alpha)
        return;
    _alpha = alpha;
    RequestDrawFor(*GetNode());
}

void CanvasGroup::OnEnable() { GetScene().RequestDraw(); }

void CanvasGroup::OnDisable() { GetScene().RequestDraw(); }

namespace {

// Calls for each enabled group from the node upwards, until one answers false or ignores those above it.
template<typename Visit>
void VisitGroups(Node const* node, Visit const& visit)
{
    for (; node; node = node->Parent()) {
        auto const group = node->OwnGroup();
        if (!group || !group->IsEnabled())
            continue;
        // The group is visited before its IgnoresParents ends the walk, so it still counts itself.
        // A disabled group is passed over together with that flag.
        if (!visit(*group) || group->IgnoresParents)
            return;
    }
}

}

float CanvasGroup::EffectiveAlpha(Node const* node)
{
    float alpha = 1;
    VisitGroups(node, [&](CanvasGroup const& group) {
        // Two nested groups of 0.5 give 0.25.
        alpha *= group.Alpha();
        return true;
    });
    return alpha;
}

bool CanvasGroup::IsInteractableAt(Node const* node)
{
    bool result = true;
    // The assigned value is also the answer to VisitGroups, so the walk ends at the first group
    // that isn't interactable.
    VisitGroups(node, [&](CanvasGroup const& group) { return result = group.IsInteractable; });
    return result;
}

// ---- Mask

void Mask::SetRadius(float radius)
{
    _radius = radius;
    GetScene().RequestDraw();
}

void Mask::SetPadding(Edges const& padding)
{
    _padding = padding;
    GetScene().RequestDraw();
}

void Mask::OnEnable() { GetScene().RequestDraw(); }

void Mask::OnDisable() { GetScene().RequestDraw(); }

Rect Mask::ClipRect() const
{
    auto const rect = GetNode()->LocalRect();
    return {rect.X + _padding.Left, rect.Y + _padding.Bottom, rect.Width - _padding.Horizontal(),
        rect.Height - _padding.Vertical()};
}

}
