#pragma once

#include "Core/Handle.h"
#include "Stage/Component.h"
#include "Stage/Geometry.h"

#include <vector>

namespace Lark::Stage {

// What a finger or the mouse is doing. Positions are pixels of the screen from its lower left corner.
// The same object follows a press from its beginning to its end, and handlers may change it.
struct PointerEvent {
    static constexpr int Mouse = -1;

    int Id = Mouse;            // Fingers count from 0.
    Vec2 Position;
    Vec2 PressPosition;
    Vec2 Delta;                // Since the last frame.
    Vec2 ScrollDelta;          // Of the mouse wheel; up is positive.
    double PressTime = 0;      // Scene::RealTime.
    int ClickCount = 0;        // 2 for the second of a double click.
    bool IsEligibleForClick = false; // Cleared when a drag begins. Clear it to have no click.
    bool UsesDragThreshold = true;   // Clear it in OnPotentialDrag to have the drag begin with the first movement.
    bool IsDragging = false;

    Handle<Node> Hit;          // Topmost graphic under the pointer.
    Handle<Node> PressHit;     // The same when it went down.
    Handle<Node> Pressed;      // Took the press.
    Handle<Node> ClickTarget;  // Gets the click.
    Handle<Node> Dragged;      // Gets the drag.

    // Sends the end of the drag and of the press now. The finger then does nothing until it is lifted.
    void CancelDrag();
};

// An event bubbles up from the graphic that was hit to the first node with an enabled component that implements its
// handler interface. All such components on that node receive it.
//
// The order is: down; potential drag; then either up and click, or begin drag, drag..., up, end drag. A drag begins
// after 10 units of movement, and the press is then no click any more.
struct PointerDownHandler {
    virtual ~PointerDownHandler() = default;
    virtual void OnPointerDown(PointerEvent& event) = 0;
};
struct PointerUpHandler {
    virtual ~PointerUpHandler() = default;
    virtual void OnPointerUp(PointerEvent& event) = 0; // Goes to the node that took the press, wherever the finger is.
};
struct PointerClickHandler {
    virtual ~PointerClickHandler() = default;
    virtual void OnPointerClick(PointerEvent& event) = 0;
};
struct PotentialDragHandler {
    virtual ~PotentialDragHandler() = default;
    virtual void OnPotentialDrag(PointerEvent& event) = 0;
};
struct BeginDragHandler {
    virtual ~BeginDragHandler() = default;
    virtual void OnBeginDrag(PointerEvent& event) = 0;
};
struct DragHandler { // Decides which node is dragged.
    virtual ~DragHandler() = default;
    virtual void OnDrag(PointerEvent& event) = 0;
};
struct EndDragHandler {
    virtual ~EndDragHandler() = default;
    virtual void OnEndDrag(PointerEvent& event) = 0;
};
struct ScrollHandler {
    virtual ~ScrollHandler() = default;
    virtual void OnScroll(PointerEvent& event) = 0;
};

// One node is selected at a time. A press elsewhere deselects it before anything else gets the press, unless it hits a
// control that keeps the selection (Control::KeepsSelection).
struct SelectHandler {
    virtual ~SelectHandler() = default;
    virtual void OnSelect() = 0;
};
struct DeselectHandler {
    virtual ~DeselectHandler() = default;
    virtual void OnDeselect() = 0;
};
struct SubmitHandler { // Return or space on the selected node.
    virtual ~SubmitHandler() = default;
    virtual void OnSubmit() = 0;
};

namespace Pointers {

// Every enabled handler of the kind on the node gets the event. False when there is none.
template<typename Handler, typename... Args>
bool Send(Node* node, void (Handler::*method)(Args...), std::type_identity_t<Args>... args)
{
    bool isHandled = false;
    Handle<Node> const alive(node);
    for (auto const handler : node->GetComponents<Handler>()) {
        auto const component = dynamic_cast<Component*>(handler);
        if (!component || !component->IsActiveAndEnabled())
            continue;
        isHandled = true;
        (handler->*method)(args...);
        if (!alive)
            break;
    }
    return isHandled;
}

// The nearest node from here upwards that has an enabled handler of the kind; null if there is none.
template<typename Handler>
Node* FindHandler(Node* from)
{
    for (auto node = from; node; node = node->Parent()) {
        for (auto const handler : node->GetComponents<Handler>()) {
            auto const component = dynamic_cast<Component*>(handler);
            if (component && component->IsActiveAndEnabled())
                return node;
        }
    }
    return nullptr;
}

// Sends to every ancestor of the node that has a handler, up to the top.
template<typename Handler, typename... Args>
void SendToAncestors(Node* node, void (Handler::*method)(Args...), std::type_identity_t<Args>... args)
{
    std::vector<Handle<Node>> ancestors;
    for (auto parent = node->Parent(); parent; parent = parent->Parent())
        ancestors.emplace_back(parent);
    for (auto const& ancestor : ancestors) {
        if (ancestor)
            Send<Handler, Args...>(ancestor.Get(), method, args...);
    }
}

// All graphics under a point that catch pointers, the topmost first.
std::vector<Node*> HitAll(Scene& scene, Vec2 screenPoint);
Node* Hit(Scene& scene, Vec2 screenPoint);

}

}
