#pragma once

#include <functional>
#include <vector>

#include "Core/Event.h"
#include "Stage/Component.h"
#include "Stage/Geometry.h"
#include "Stage/Input/Pointer.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

struct Gesture;
class Graphic;

}

namespace Lark::Controls {

// A full-screen view that is dragged away up or down, a photo for example. Its background clears meanwhile.
class DragToCloseBehavior : public Stage::Component {
public:
    static MemberTable const& Members();

    bool CancelDrag = false; // Lets the current drag pass.
    Event<> OnDragStart;
    Event<bool> OnDragFinish; // True when the view has gone.

protected:
    void OnCreate() override;

private:
    void OnGesture(Stage::Gesture const& gesture);
    void PlayTween(float movement);

    float _dragDeltaToHide = 40; // Pixels.
    float _defaultTweenTime = 0.3f;
    Handle<Stage::Graphic> _background;
    Stage::Vec2 _originalPos;
    Stage::TweenSlot _movement;
    Stage::TweenSlot _fade;
    Subscription _drags;
};

// An element that is pulled down to close it.
class DraggableElement : public Stage::Component, public Stage::DragHandler, public Stage::EndDragHandler {
public:
    static MemberTable const& Members();

    void Setup(std::function<void()> closeView);
    void OnDrag(Stage::PointerEvent& event) override;
    void OnEndDrag(Stage::PointerEvent& event) override;

protected:
    void OnCreate() override;

private:
    Handle<Stage::Node> _rectTransform; // Defaults to this node.
    int _dragToCloseTreshold = 0;
    float _animDuration = 0.3f;
    std::function<void()> _closeView;
    Stage::Vec2 _originalPosition;
    Stage::TweenSlot _return;
};

// Forwards drags: a row passes drags along its list's axis to the list.
class DragEventSender : public Stage::Component,
                        public Stage::PotentialDragHandler,
                        public Stage::BeginDragHandler,
                        public Stage::DragHandler,
                        public Stage::EndDragHandler {
public:
    static MemberTable const& Members();

    void AddListener(Stage::Node* listener);

    void OnPotentialDrag(Stage::PointerEvent& event) override;
    void OnBeginDrag(Stage::PointerEvent& event) override;
    void OnDrag(Stage::PointerEvent& event) override;
    void OnEndDrag(Stage::PointerEvent& event) override;

private:
    std::vector<Handle<Stage::Node>> targets;
};

// Tells another node that a drag has ended here.
class DragToUpdateEvent : public Stage::Component, public Stage::EndDragHandler {
public:
    static MemberTable const& Members();

    void OnEndDrag(Stage::PointerEvent& event) override;

private:
    Handle<Stage::Node> target;
};

}
