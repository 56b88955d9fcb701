#pragma once

#include <optional>

#include "Core/Event.h"
#include "Lark/Maps/Model/MapViewport.h"
#include "Stage/Component.h"
#include "Stage/Input/Pointer.h"
#include "Stage/Routine.h"

namespace Lark::Stage {

struct Gesture;

}

namespace Lark::Maps {

class SlippyMap;

// Moves the map: for the golfer's fingers and wheel, and for screens. Coordinates are longitude and latitude, screen
// positions are pixels from the lower left corner.
class GPSTileSetControl final : public Stage::Component,
                                public Stage::PointerDownHandler,
                                public Stage::BeginDragHandler,
                                public Stage::DragHandler,
                                public Stage::EndDragHandler,
                                public Stage::ScrollHandler {
public:
    static inline Handle<GPSTileSetControl> instance; // While the map is enabled.

    static MemberTable const& Members();

    SlippyMap& Map() const { return *_map; }
    Stage::Vec2 GetCoords(Stage::Vec2 screenPosition) const; // (0, 0) beside the map.
    Stage::Vec2 GetScreenPosition(Stage::Vec2 coords) const;

    // With an angle it also turns the camera there, and takes away its tilt.
    void ZoomOnPoint(Stage::Vec2 point, float zoom, std::optional<float> cameraAngle = {});
    // A zoom that still runs first jumps to its end.
    void SmoothZoomOnPoint(Stage::Vec2 point, float zoom, float cameraAngle = 0);
    bool IsZooming() const { return _isZooming; }
    void Stop(); // A smooth zoom, or the glide after a drag, ends where it is.

    bool AllowUserControl = true;
    bool HoldsAllFingers() const; // They went down on the map, and the golfer may move it.

    Event<> OnMapPress; // Not for a press on a pin.
    Event<> OnMapDrag; // The golfer has moved or zoomed the map.

    void OnPointerDown(Stage::PointerEvent& event) override;
    void OnBeginDrag(Stage::PointerEvent& event) override;
    void OnDrag(Stage::PointerEvent& event) override;
    void OnEndDrag(Stage::PointerEvent& event) override;
    void OnScroll(Stage::PointerEvent& event) override;

protected:
    void OnCreate() override;
    void OnEnable() override { instance = Handle<GPSTileSetControl>(this); }
    void OnDisable() override;

private:
    Stage::Routine SmoothZoom(float cameraAngle);
    Stage::Routine Glide();
    void Pan(Stage::Vec2 from, Stage::Vec2 to);
    void ZoomAround(Stage::Vec2 screenPosition, double levels);

    Handle<SlippyMap> _map;
    float _duration = 0.4f; // Of a smooth zoom, in seconds.

    Stage::RoutineHandle _movement;
    bool _isZooming = false;
    Stage::Vec2 _lastPoint; // Where the smooth zoom leads.
    float _lastZoom = 3;
    Stage::Vec2 _velocity; // Of the finger, in pixels per second.
    double _lastDragTime = 0;
    Subscription _pinches;
};

}
