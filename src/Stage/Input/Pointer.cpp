/*
 * Finds the nodes under a screen point and lets a handler give up a press that is under way.
 * HitAll walks the tree of each root with a canvas in drawing order, passing sorting order and
 * pointer blocking down to the children, and sorts the hits with the topmost first. Hit takes the
 * first of them.
 */
#include "Stage/Input/Pointer.h"

#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"

#include <algorithm>

namespace Lark::Stage {

void PointerEvent::CancelDrag()
{
    // Emptied before the handlers run, so that neither they nor the later release send these calls
    // again.
    auto const dragged = std::exchange(Dragged, {});
    auto const pressed = std::exchange(Pressed, {});
    bool const wasDragging = std::exchange(IsDragging, false);
    IsEligibleForClick = false;
    ClickTarget = {};
    if (dragged && wasDragging)
        Pointers::Send<EndDragHandler, PointerEvent&>(dragged.Get(), &EndDragHandler::OnEndDrag, *this);
    if (pressed)
        Pointers::Send<PointerUpHandler, PointerEvent&>(pressed.Get(), &PointerUpHandler::OnPointerUp, *this);
    if (Scene::HasCurrent())
        Scene::Current().GetInput().Select(nullptr);
}

namespace Pointers {

namespace {

struct Search {
    struct Found {
        Node* Node;
        int Order;
        int Sequence;
    };
    Vec2 Point;
    std::vector<Found> Hits;

    // In the order of drawing.
    void Visit(Node& node, int order, bool takesPointers, bool isLayerRoot)
    {
        if (!node.IsSelfActive())
            return;
        if (auto const canvas = node.OwnCanvas()) {
            auto const receiver = node.GetComponent<PointerReceiver>();
            if (receiver && !receiver->IsEnabled())
                return;
            if (!canvas->IsEnabled() && !(receiver && receiver->WorksWhileHidden))
                return;
            // Other canvases keep the order of their parent.
            if (canvas->OverridesSorting() || isLayerRoot)
                order = canvas->SortingOrder();
        }
        // A blocking group can't undo a parent that lets pointers through, unless it ignores
        // parents.
        if (auto const group = node.OwnGroup(); group && group->IsEnabled())
            takesPointers = group->BlocksPointers && (takesPointers || group->IgnoresParents);
        // Outside the mask the children are cut off too.
        if (auto const mask = node.OwnMask();
            mask && mask->IsEnabled() && !mask->ClipRect().Contains(node.ToLocal(Point)))
            return;
        if (takesPointers) {
            for (auto const graphic : node.Graphics()) {
                if (graphic->IsEnabled() && graphic->CatchesPointer && graphic->IsHit(Point)) {
                    // One hit per node is enough. Sequence grows in drawing order, so a child
                    // stands above its parent.
                    Hits.push_back({&node, order, int(Hits.size())});
                    break;
                }
            }
        }
        for (auto const& child : node.Children())
            Visit(*child, order, takesPointers, /*isLayerRoot=*/false);
    }
};

}

std::vector<Node*> HitAll(Scene& scene, Vec2 screenPoint)
{
    Search search{screenPoint, {}};
    for (auto const& root : scene.Roots()) {
        if (root->OwnCanvas())
            search.Visit(*root, 0, /*takesPointers=*/true, /*isLayerRoot=*/true);
    }
    // Higher order first, then the later drawn: order and sequence 0/0, 5/1, 0/2 become 5/1, 0/2,
    // 0/0.
    std::sort(search.Hits.begin(), search.Hits.end(),
        [](auto const& a, auto const& b) { return a.Order != b.Order ? a.Order > b.Order : a.Sequence > b.Sequence; });
    std::vector<Node*> result;
    for (auto const& hit : search.Hits)
        result.push_back(hit.Node);
    return result;
}

Node* Hit(Scene& scene, Vec2 screenPoint)
{
    auto const hits = HitAll(scene, screenPoint);
    return hits.empty() ? nullptr : hits.front();
}

}

}
