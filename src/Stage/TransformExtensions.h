#pragma once

#include "Stage/Node.h"

namespace Lark::Stage {

class LayoutGroup;
class ScrollView;

namespace TransformExtensions {

// Layout::Rebuild, twice in a row.
void ForceRebuildContent(Node* node);
// Some milliseconds later, whether the node is active or not.
void ForceRebuildContentDelayed(Node* node, int milliseconds);
// Once for every level below the node.
void ForceRebuildByDeepestChild(Node* node);
int GetDeepestChildCount(Node const* node, int count = 0);

void SetSizeDeltaX(Node* node, float width);
void SetSizeDeltaY(Node* node, float height);
void SetOffsetMaxY(Node* node, float y);

// Whether the element lies in the viewport, borders included.
bool IsInside(Node const* node, Node const* viewport);
// How far the element's lower edge lies below the viewport's, in the viewport's units. 0 when either is missing.
float DistanceToViewPortBottom(Node const* node, Node const* viewport);

}

namespace LayoutGroupExtensions {

void ForceRebuild(LayoutGroup* group); // Before the next frame is drawn.
void ForceRebuildDelayed(LayoutGroup* group, int milliseconds);

}

namespace ScrollRectExtensions {

void SetAnchoredPositionY(ScrollView* view, float y); // Of the content: how far it is scrolled.
float GetAnchoredPositionY(ScrollView const* view);
// Scrolls to a child of the content.
void FocusOnTarget(ScrollView* view, Node const* target, float padding);

}

}
