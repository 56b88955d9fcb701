#pragma once

#include <string_view>

#include "Core/Event.h"
#include "Stage/Component.h"
#include "Stage/Input/Pointer.h"

namespace Lark::Controls {
class DraggablePanel;
class SlideAnimationComponent;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Tournaments {

// The sheet at the foot of a page with those who wait for a place: UI/Tournaments/Pool/Panel. Closed, its head still
// shows. A tap on the head or a drag opens and closes it.
class PoolPanel final : public Stage::Component, public Stage::DragHandler {
public:
    static MemberTable const& Members();

    void SetTitle(std::string_view term, int count);
    void SetHeight(float height);
    void SetOpen(bool isOpen, bool skipAnimation = false);
    bool IsOpen() const { return _isOpen; }
    float VisibleHeight() const; // Once it has come to rest.
    void RestrictDragging(bool isRestricted); // It can then only be dragged down.

    Event<bool> OnToggled; // By the user. Brings whether it is open now.

private:
    void OnEnable() override;
    void OnDrag(Stage::PointerEvent&) override {
    } // So that a button, which follows the finger, takes no drag for a tap.
    void OnClick_Toggle();
    void DragEventComplete();

    Handle<Controls::SlideAnimationComponent> _slider;
    Handle<Controls::DraggablePanel> _draggablePanel;
    Handle<Stage::Label> _title;

    bool _isOpen = false;
};

}
