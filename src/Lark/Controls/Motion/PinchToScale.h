#pragma once

#include "Core/Event.h"
#include "Stage/Component.h"
#include "Stage/Geometry.h"
#include "Stage/Input/Pointer.h"

namespace Lark::Stage {

class DragGesture;
class PinchGesture;
struct Gesture;

}

namespace Lark::Controls {

// Two fingers on its node, or the mouse wheel, enlarge a picture in a window, and one finger moves what is larger than the
// window. The picture is a child of the window, in its middle.
class PinchToScale final : public Stage::Component, public Stage::ScrollHandler {
public:
    Event<float> OnScale; // 1 is the size that was set up.

    void Setup(Stage::Vec2 size); // In its middle again, and without an event.
    float Scale() const { return _scale; }
    Stage::Vec2 Position() const { return _position; } // Of the picture's middle, from that of the window.

    void OnScroll(Stage::PointerEvent& event) override;

    static MemberTable const& Members();

protected:
    void OnCreate() override;
    void OnEnable() override { Listen(true); }
    void OnDisable() override { Listen(false); }

private:
    void Listen(bool isListening);
    void Move(Stage::Gesture const& drag);
    void Zoom(float factor, Stage::Vec2 screenPoint); // The point stays where it is.
    void Place();

    Handle<Stage::Node> _window;
    Handle<Stage::Node> _picture;
    float _maxScale = 6;
    Handle<Stage::DragGesture> _drag;
    Handle<Stage::PinchGesture> _pinch;
    Subscriptions _gestures;
    Stage::Vec2 _size;
    Stage::Vec2 _position;
    float _scale = 1;
};

}
