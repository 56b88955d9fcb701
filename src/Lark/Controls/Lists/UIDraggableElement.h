#pragma once

#include <vector>

#include "Stage/Component.h"
#include "Stage/ControlEvent.h"
#include "Stage/Input/Pointer.h"

namespace Lark::Controls {

enum class OnEndDragType { merge, swap };
EnumNames const& NamesOf(OnEndDragType);

// An element of a layout that is dragged to another place in it, or dropped on one of several others. A placeholder keeps
// its gap meanwhile.
class UIDraggableElement : public Stage::Component,
                           public Stage::BeginDragHandler,
                           public Stage::DragHandler,
                           public Stage::EndDragHandler {
public:
    static MemberTable const& Members();

    bool swappableOnly = false; // Others take its place, but it can't be dragged itself.

    Stage::ControlEvent<Stage::PointerEvent*> DragStarted;
    Stage::ControlEvent<Stage::PointerEvent*> DragEnded;
    Stage::ControlEvent<Stage::Node*, Stage::Node*> MultiDragEnded; // What was dragged, and what it lies on.

    void OnBeginDrag(Stage::PointerEvent& event) override;
    void OnDrag(Stage::PointerEvent& event) override;
    void OnEndDrag(Stage::PointerEvent& event) override;

protected:
    void OnCreate() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void TakePlaceholder();
    void TryPosition();
    void SwapWithPlaceholder(Stage::Node* candidate);

    Handle<Stage::Node> draggable; // Defaults to this node.
    Handle<Stage::Node> _placeHolderTemplate;
    OnEndDragType endType = OnEndDragType::swap;
    bool swapOnEndOnly = false;
    Handle<Stage::Node> ActiveDragVisuals;
    Handle<Stage::Node> floaterParent; // Where it lives while it is dragged; in front of its view unless it is set.
    bool MultiContainer = false;
    std::vector<Handle<Stage::Node>> SwappableElements;

    Handle<Stage::Node> _draggableParent;
    Handle<Stage::Node> _placeHolder;
    Stage::Vec2 _grip; // From the finger to the element.
};

}
