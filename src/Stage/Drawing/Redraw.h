#pragma once

#include "Stage/Drawing/Canvas.h"
#include "Stage/Scene.h"

namespace Lark::Stage {

// The node looks different. If it is hidden, no frame is drawn for that: whatever shows it again asks for one.
inline void RequestDrawFor(Node const& node)
{
    if (!node.IsActiveInHierarchy())
        return;
    for (auto above = &node; above; above = above->Parent()) {
        if (auto const canvas = above->OwnCanvas(); canvas && !canvas->IsEnabled())
            return;
    }
    node.GetScene().RequestDraw();
}

}
