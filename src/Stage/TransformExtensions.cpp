/*
 * Helpers that force layouts to be rebuilt, write one coordinate of a size, offset or scroll
 * position, and compare where nodes lie. The delayed rebuilds start a coroutine that nobody
 * awaits; it keeps a Handle through the wait, as the object may go meanwhile, and then calls the
 * immediate form. No state is kept between calls.
 */
#include "Stage/TransformExtensions.h"

#include "Core/TaskUtils.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Layout/LayoutGroups.h"

#include <algorithm>

namespace Lark::Stage {

namespace TransformExtensions {

namespace {

Task<> RebuildLater(Handle<Node> node, int milliseconds)
{
    co_await TaskUtils::SafeDelay(milliseconds);
    ForceRebuildContent(node.Get());
}

}

void ForceRebuildContent(Node* node)
{
    Layout::Rebuild(node);
    Layout::Rebuild(node);
}

void ForceRebuildContentDelayed(Node* node, int milliseconds) { TaskUtils::Forget(RebuildLater(node, milliseconds)); }

void ForceRebuildByDeepestChild(Node* node)
{
    // The depth is taken once, before the first rebuild. A child that has a child gives 2
    // rebuilds, a node without children none.
    for (int i = GetDeepestChildCount(node); i > 0; --i)
        Layout::Rebuild(node);
}

int GetDeepestChildCount(Node const* node, int count)
{
    auto deepest = count;
    for (auto const& child : node->Children())
        deepest = std::max(deepest, GetDeepestChildCount(child.get(), count + 1));
    return deepest;
}

void SetSizeDeltaX(Node* node, float width) { node->SetSizeDelta({width, node->SizeDelta().Y}); }

void SetSizeDeltaY(Node* node, float height) { node->SetSizeDelta({node->SizeDelta().X, height}); }

void SetOffsetMaxY(Node* node, float y) { node->SetOffsetMax({node->OffsetMax().X, y}); }

bool IsInside(Node const* node, Node const* viewport)
{
    auto const inner = node->WorldRect();
    auto const outer = viewport->WorldRect();
    return inner.Left() >= outer.Left() && inner.Bottom() >= outer.Bottom() && inner.Right() <= outer.Right()
        && inner.Top() <= outer.Top();
}

float DistanceToViewPortBottom(Node const* node, Node const* viewport)
{
    if (!node || !viewport)
        return 0;
    // A viewport bottom of -100 and a corner at -130 give 30; a node above the edge gives a
    // negative result.
    return viewport->LocalRect().Bottom() - viewport->ToLocal(node->WorldCorners()[0]).Y;
}

}

namespace LayoutGroupExtensions {

namespace {

Task<> RebuildLater(Handle<LayoutGroup> group, int milliseconds)
{
    co_await TaskUtils::SafeDelay(milliseconds);
    ForceRebuild(group.Get());
}

}

void ForceRebuild(LayoutGroup* group)
{
    if (!group)
        return;
    // A group that was disabled before the call ends up enabled.
    group->SetEnabled(false);
    group->SetEnabled(true);
}

void ForceRebuildDelayed(LayoutGroup* group, int milliseconds) { TaskUtils::Forget(RebuildLater(group, milliseconds)); }

}

namespace ScrollRectExtensions {

void SetAnchoredPositionY(ScrollView* view, float y) { view->Content->SetAnchoredY(y); }

float GetAnchoredPositionY(ScrollView const* view) { return view->Content->AnchoredPosition().Y; }

void FocusOnTarget(ScrollView* view, Node const* target, float padding)
{
    // A target at -300 with a padding of 20 puts the content at 320.
    view->Content->SetAnchoredY(padding - target->AnchoredPosition().Y);
}

}

}
