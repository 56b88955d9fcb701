/*
 * Lets scroll views be nested by giving a drag across this view's axis to its ancestors. The
 * direction is judged once, at the start, and _routeToParent then holds the decision and the
 * latest event until the drag ends. The view's own drag events are raised whoever got the drag.
 */
#include "Lark/Controls/ScrollRectEx.h"

#include <cmath>

#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void ScrollRectEx::OnPotentialDrag(PointerEvent& event)
{
    // Both are told, as the direction isn't known yet.
    Pointers::SendToAncestors(GetNode(), &PotentialDragHandler::OnPotentialDrag, event);
    ScrollView::OnPotentialDrag(event);
}

void ScrollRectEx::OnBeginDrag(PointerEvent& event)
{
    auto const x = std::fabs(event.Delta.X);
    auto const y = std::fabs(event.Delta.Y);
    // In a view that scrolls only vertically, a first move of 8 across and 3 down goes to the
    // ancestors; equal distances stay here.
    if ((!IsHorizontal && x > y) || (!IsVertical && x < y)) {
        _routeToParent = event;
        Pointers::SendToAncestors(GetNode(), &BeginDragHandler::OnBeginDrag, event);
    } else {
        _routeToParent.reset();
        ScrollView::OnBeginDrag(event);
    }
    OnBeginDragEvent(event);
}

void ScrollRectEx::OnDrag(PointerEvent& event)
{
    if (_routeToParent) {
        _routeToParent = event;
        Pointers::SendToAncestors(GetNode(), &DragHandler::OnDrag, event);
    } else {
        ScrollView::OnDrag(event);
    }
    OnDragEvent(event);
}

void ScrollRectEx::OnEndDrag(PointerEvent& event)
{
    if (_routeToParent) {
        // Cleared before sending, so that a handler that disables this node doesn't cause a second
        // end in OnDisable.
        _routeToParent.reset();
        Pointers::SendToAncestors(GetNode(), &EndDragHandler::OnEndDrag, event);
    } else {
        ScrollView::OnEndDrag(event);
    }
    OnEndDragEvent(event);
}

void ScrollRectEx::OnDisable()
{
    ScrollView::OnDisable();
    // Those above would wait for the end of the drag for ever.
    if (auto event = std::exchange(_routeToParent, {}))
        Pointers::SendToAncestors(GetNode(), &EndDragHandler::OnEndDrag, *event);
}

MemberTable const& ScrollRectEx::Members()
{
    static auto const table = MemberTable::Of<ScrollRectEx, ScrollView>({});
    return table;
}

static ComponentType const Registered = ComponentType::Add<ScrollRectEx>("ScrollRectEx");

}
