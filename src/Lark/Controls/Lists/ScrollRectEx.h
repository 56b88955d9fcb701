#pragma once

#include "Core/Event.h"
#include "Stage/Controls/ScrollView.h"

namespace Lark::Controls {

// A scroll view that can be nested in another one or in a pager: a drag that starts perpendicular to its axis is passed
// to them.
class ScrollRectEx : public Stage::ScrollView {
public:
    static MemberTable const& Members();

    ScrollRectEx() { RoutesAcrossDrags = true; }

    // After the drag was handled, here or above.
    Event<Stage::PointerEvent&> OnBeginDragEvent;
    Event<Stage::PointerEvent&> OnDragEvent;
    Event<Stage::PointerEvent&> OnEndDragEvent;

    void OnBeginDrag(Stage::PointerEvent& event) override;
    void OnDrag(Stage::PointerEvent& event) override;
    void OnEndDrag(Stage::PointerEvent& event) override;
};

}
