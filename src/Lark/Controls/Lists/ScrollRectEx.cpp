/*
 * Overrides the three drag steps of a scroll view to run the base handling first and then raise
 * the matching event, so listeners that read the scroll position see it with the current step
 * applied.
 */
#include "Lark/Controls/Lists/ScrollRectEx.h"

#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void ScrollRectEx::OnBeginDrag(PointerEvent& event)
{
    ScrollView::OnBeginDrag(event);
    OnBeginDragEvent(event);
}

void ScrollRectEx::OnDrag(PointerEvent& event)
{
    ScrollView::OnDrag(event);
    OnDragEvent(event);
}

void ScrollRectEx::OnEndDrag(PointerEvent& event)
{
    ScrollView::OnEndDrag(event);
    OnEndDragEvent(event);
}

MemberTable const& ScrollRectEx::Members()
{
    static auto const table = MemberTable::Of<ScrollRectEx, ScrollView>({});
    return table;
}

static ComponentType const Registered = ComponentType::Add<ScrollRectEx>("ScrollRectEx");

}
