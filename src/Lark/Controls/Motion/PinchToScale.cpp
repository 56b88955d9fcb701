#include "Lark/Controls/Motion/PinchToScale.h"

#include <algorithm>
#include <cmath>

#include "Stage/Input/Gestures.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

constexpr float ZoomOfWheel = 1.1f; // For each notch.

}

void PinchToScale::OnCreate()
{
    _drag = GetNode()->AddComponent<DragGesture>();
    _drag->MaxFingers = 2;
    _drag->Area = GetNode();
    _gestures += _drag->OnGesture.Add([this](Gesture const& gesture) { Move(gesture); });
    _pinch = GetNode()->AddComponent<PinchGesture>();
    _pinch->Area = GetNode();
    _gestures += _pinch->OnGesture.Add([this](Gesture const& gesture) { Zoom(gesture.ScaleDelta, gesture.Position); });
}

void PinchToScale::Listen(bool isListening)
{
    if (_drag)
        _drag->SetEnabled(isListening);
    if (_pinch)
        _pinch->SetEnabled(isListening);
}

void PinchToScale::Setup(Vec2 size)
{
    _size = size;
    _scale = 1;
    _position = {};
    Place();
}

void PinchToScale::Move(Gesture const& drag)
{
    _position += _window->ToLocal(drag.Position) - _window->ToLocal(drag.Position - drag.Delta);
    Place();
}

void PinchToScale::OnScroll(PointerEvent& event) { Zoom(std::pow(ZoomOfWheel, event.ScrollDelta.Y), event.Position); }

void PinchToScale::Zoom(float factor, Vec2 screenPoint)
{
    auto const scale = std::clamp(_scale * factor, 1.f, _maxScale);
    if (scale == _scale)
        return;
    auto const point = _window->ToLocal(screenPoint) - _window->LocalRect().Center();
    _position = point + (_position - point) * (scale / _scale);
    _scale = scale;
    Place();
    OnScale(_scale);
}

void PinchToScale::Place()
{
    auto const size = _size * _scale;
    for (int axis = 0; axis < 2; ++axis) {
        auto const room = std::max(0.f, (size[axis] - _window->Size()[axis]) / 2);
        _position[axis] = std::clamp(_position[axis], -room, room);
    }
    _picture->SetSize(size);
    _picture->SetAnchoredPosition(_position);
}

MemberTable const& PinchToScale::Members()
{
    static auto const table = MemberTable::Of<PinchToScale>({
        Field<&PinchToScale::_window>(),
        Field<&PinchToScale::_picture>(),
        Field<&PinchToScale::_maxScale>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<PinchToScale>("PinchToScale");

}
