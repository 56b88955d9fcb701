#pragma once

#include "Stage/Drawing/Canvas.h"
#include "Stage/Scene.h"

namespace Lark::Stage {

// It is inactive, or below a canvas that is switched off, as all views but the open one are.
inline bool IsHidden(Node const& node)
{
    if (!node.IsActiveInHierarchy())
        return true;
    for (auto above = &node; above; above = above->Parent()) {
        if (auto const canvas = above->OwnCanvas(); canvas && !canvas->IsEnabled())
            return true;
    }
    return false;
}

// The node looks different. If it is hidden, no frame is drawn for that: whatever shows it again asks for one.
inline void RequestDrawFor(Node const& node)
{
    if (!IsHidden(node))
        node.GetScene().RequestDraw();
}

}
