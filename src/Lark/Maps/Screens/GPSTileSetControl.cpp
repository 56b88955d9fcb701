#include "Lark/Maps/Screens/GPSTileSetControl.h"

#include <algorithm>

#include "Lark/Maps/Screens/SlippyMap.h"
#include "Stage/Input/Gestures.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Maps {

using namespace Stage;

namespace {

constexpr double LevelsPerWheelStep = 0.25;
constexpr double MaxPauseBeforeGlide = 0.08; // Seconds. A finger that has rested longer leaves the map where it is.
constexpr float GlideFriction = 6; // Per second.
constexpr float MinGlideSpeed = 60; // Pixels per second.

}

void GPSTileSetControl::OnCreate()
{
    _pinches = GetNode()->AddComponent<PinchGesture>()->OnGesture.Add([this](Gesture const& pinch) {
        if (pinch.Phase != GesturePhase::Ended && pinch.ScaleDelta > 0 && HoldsAllFingers())
            ZoomAround(pinch.Position, std::log2(pinch.ScaleDelta));
    });
}

void GPSTileSetControl::OnDisable()
{
    Stop();
    if (instance == this)
        instance = {};
}

Vec2 GPSTileSetControl::GetCoords(Vec2 screenPosition) const
{
    if (!GetNode()->ContainsWorldPoint(screenPosition))
        return {};
    return _map->Viewport().FromView(_map->ToView(screenPosition)).Position();
}

Vec2 GPSTileSetControl::GetScreenPosition(Vec2 coords) const { return _map->ToScreen(Mercator::Of(coords)); }

// ---- Moved by screens

void GPSTileSetControl::Stop()
{
    StopRoutine(_movement);
    _isZooming = false;
}

void GPSTileSetControl::ZoomOnPoint(Vec2 point, float zoom, std::optional<float> cameraAngle)
{
    Stop();
    auto viewport = _map->Viewport();
    viewport.Center = Mercator::Of(point);
    viewport.Zoom = zoom;
    if (cameraAngle) {
        viewport.Tilt = 0;
        viewport.Heading = *cameraAngle;
    }
    _map->SetViewport(viewport);
}

void GPSTileSetControl::SmoothZoomOnPoint(Vec2 point, float zoom, float cameraAngle)
{
    if (_isZooming)
        _map->SetPositionAndZoom(Mercator::Of(_lastPoint), _lastZoom);
    Stop();
    _lastPoint = point;
    _lastZoom = zoom;
    _movement = StartRoutine(SmoothZoom(cameraAngle));
}

// Both the turn and the way around the world are the shorter ones.
Routine GPSTileSetControl::SmoothZoom(float cameraAngle)
{
    _isZooming = true;
    auto const start = _map->Viewport();
    auto const startTime = GetScene().RealTime();
    auto const center = Mercator::Of(_lastPoint).Near(start.Center);
    auto const zoom = _map->ClampZoom(_lastZoom);
    auto const heading = start.Heading + std::remainder(cameraAngle - start.Heading, 360.f);
    while (true) {
        double const time = std::min((GetScene().RealTime() - startTime) / _duration, 1.0);
        double const share = time * time * (3 - 2 * time);
        auto viewport = _map->Viewport();
        viewport.Center = {std::lerp(start.Center.X, center.X, share), std::lerp(start.Center.Y, center.Y, share)};
        viewport.Zoom = std::lerp(start.Zoom, zoom, share);
        viewport.Heading = std::lerp(start.Heading, heading, float(share));
        viewport.Tilt = 0;
        _map->SetViewport(viewport);
        if (time >= 1)
            break;
        co_await NextFrame();
    }
    _isZooming = false;
}

// ---- Moved by the golfer

bool GPSTileSetControl::HoldsAllFingers() const
{
    return AllowUserControl && std::ranges::all_of(GetScene().GetInput().HeldPointers(), [this](auto const finger) {
        return finger->PressHit && finger->PressHit->IsChildOf(GetNode());
    });
}

void GPSTileSetControl::OnPointerDown(PointerEvent&)
{
    if (!_isZooming)
        Stop();
    _velocity = {};
    OnMapPress();
}

// What was pressed stays under the finger, which has moved a little before that counts as a drag.
void GPSTileSetControl::OnBeginDrag(PointerEvent& event)
{
    if (AllowUserControl && GetScene().GetInput().HeldPointers().size() == 1)
        Pan(event.PressPosition, event.Position - event.Delta);
}

void GPSTileSetControl::OnDrag(PointerEvent& event)
{
    if (!AllowUserControl)
        return;
    Stop();
    auto const fingers = std::max<std::size_t>(GetScene().GetInput().HeldPointers().size(), 1);
    auto const step = event.Delta / float(fingers);
    Pan(event.Position - step, event.Position);
    auto const now = GetScene().RealTime();
    auto const seconds = float(now - std::max(_lastDragTime, event.PressTime));
    _velocity = fingers > 1 ? Vec2() : Lerp(_velocity, step / std::max(seconds, 0.001f), 0.5f);
    _lastDragTime = now;
    OnMapDrag();
}

void GPSTileSetControl::OnEndDrag(PointerEvent&)
{
    if (GetScene().RealTime() - _lastDragTime > MaxPauseBeforeGlide)
        return;
    Stop();
    _movement = StartRoutine(Glide());
}

Routine GPSTileSetControl::Glide()
{
    while (_velocity.Length() > MinGlideSpeed) {
        co_await NextFrame();
        auto const seconds = GetScene().RealDelta();
        auto const middle = GetNode()->WorldRect().Center();
        _velocity = _velocity * std::exp(-GlideFriction * seconds);
        Pan(middle, middle + _velocity * seconds);
    }
}

void GPSTileSetControl::OnScroll(PointerEvent& event)
{
    if (AllowUserControl)
        ZoomAround(event.Position, event.ScrollDelta.Y * LevelsPerWheelStep);
}

void GPSTileSetControl::Pan(Vec2 from, Vec2 to)
{
    auto viewport = _map->Viewport();
    viewport.Pin(viewport.FromView(_map->ToView(from)), _map->ToView(to));
    _map->SetViewport(viewport);
}

void GPSTileSetControl::ZoomAround(Vec2 screenPosition, double levels)
{
    Stop();
    auto viewport = _map->Viewport();
    auto const point = _map->ToView(screenPosition);
    auto const place = viewport.FromView(point);
    viewport.Zoom = _map->ClampZoom(viewport.Zoom + levels);
    viewport.Pin(place, point);
    _map->SetViewport(viewport);
    OnMapDrag();
}

MemberTable const& GPSTileSetControl::Members()
{
    static auto const table = MemberTable::Of<GPSTileSetControl>({
        Field<&GPSTileSetControl::_map>(),
        Field<&GPSTileSetControl::_duration>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<GPSTileSetControl>("GPSTileSetControl");

}
