#pragma once

#include "Lark/Maps/Screens/CustomMarkerSystem.h"
#include "Stage/Input/Pointer.h"

namespace Lark::Maps {

// The visual of a marker that the user drags over the map.
class DraggableSprite : public VisualCustomMarker, public Stage::DragHandler, public Stage::EndDragHandler {
public:
    static MemberTable const& Members() { return VisualCustomMarker::Members(); }

    void ToggleDraggable(bool isDraggable); // Until it is shown again.
    void UpdateMarker(Stage::Vec2 screenPosition);

    void OnDrag(Stage::PointerEvent& event) override;
    void OnEndDrag(Stage::PointerEvent& event) override;

protected:
    void OnEnable() override { ToggleDraggable(true); }

private:
    bool FollowsFinger() const;

    bool draggable = true;
};

}
