/*
 * Stores sizes and flags set by hand and marks the node for layout; all setters but the priority's
 * skip an equal value.
 */
#include "Stage/Layout/LayoutElement.h"

namespace Lark::Stage {

void LayoutElement::SetIgnoreLayout(bool ignoresLayout)
{
    if (ignoresLayout == _ignoresLayout)
        return;
    _ignoresLayout = ignoresLayout;
    Layout::MarkForRebuild(GetNode());
}

void LayoutElement::SetFills(int axis, bool fills)
{
    if (fills == _fills[axis])
        return;
    _fills[axis] = fills;
    Layout::MarkForRebuild(GetNode());
}

void LayoutElement::SetLayoutPriority(int priority)
{
    _priority = priority;
    Layout::MarkForRebuild(GetNode());
}

void LayoutElement::Set(float& value, float size)
{
    if (value == size)
        return;
    value = size;
    Layout::MarkForRebuild(GetNode());
}

void LayoutElement::OnEnable() { Layout::MarkForRebuild(GetNode()); }

// Marks the parent, so that a group there gathers and measures its children anew. A top node
// passes null, which MarkForRebuild accepts.
void LayoutElement::OnDisable() { Layout::MarkForRebuild(GetNode()->Parent()); }

}
