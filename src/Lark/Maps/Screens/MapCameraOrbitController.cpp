/*
 * Turns finger gestures into the heading and tilt of the map's viewport. The two recognisers made
 * in OnCreate feed OnTwist and OnDrag; these and SetLocks go through UpdateCameraPosition, which
 * limits the tilt and writes the viewport. OnTwist and OnDrag raise OnChangedByInput unless their
 * axis is locked, while SetLocks doesn't, so listeners can tell the golfer's changes from the
 * program's.
 */
#include "Lark/Maps/Screens/MapCameraOrbitController.h"

#include <algorithm>

#include "Lark/Maps/Screens/GPSTileSetControl.h"
#include "Lark/Maps/Screens/SlippyMap.h"
#include "Stage/Input/Gestures.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Maps {

using namespace Stage;

namespace {

// Fifty pixels of movement thus tilt the map by 10 degrees.
constexpr float PixelsPerDegree = 5;

}

void MapCameraOrbitController::OnCreate()
{
    _gestures += GetNode()->AddComponent<TwistGesture>()->OnGesture.Add([this](Gesture const& twist) {
        // A gesture turns the map only while the map's control holds all its fingers; the closing
        // event is passed over.
        if (twist.Phase != GesturePhase::Ended && control->HoldsAllFingers())
            OnTwist(twist.DegreesDelta);
    });
    auto const tilting = GetNode()->AddComponent<DragGesture>();
    tilting->MinFingers = tilting->MaxFingers = 3;
    _gestures += tilting->OnGesture.Add([this](Gesture const& drag) {
        if (drag.Phase != GesturePhase::Ended && control->HoldsAllFingers())
            OnDrag(drag.Delta);
    });
}

void MapCameraOrbitController::SetLocks(Locks locks)
{
    _locks = locks;
    auto const& viewport = control->Map().Viewport();
    // Takes effect at once: a locked axis is set to 0 and a free one is written back as it is.
    UpdateCameraPosition(locks.LockTilt ? 0 : viewport.Tilt, locks.LockPan ? 0 : viewport.Heading);
}

void MapCameraOrbitController::OnTwist(float degrees)
{
    if (_locks.LockPan)
        return;
    auto const& viewport = control->Map().Viewport();
    UpdateCameraPosition(viewport.Tilt, viewport.Heading + degrees);
    OnChangedByInput();
}

void MapCameraOrbitController::OnDrag(Vec2 pixels)
{
    if (_locks.LockTilt)
        return;
    auto const& viewport = control->Map().Viewport();
    UpdateCameraPosition(viewport.Tilt + pixels.Y / PixelsPerDegree, viewport.Heading);
    OnChangedByInput();
}

void MapCameraOrbitController::UpdateCameraPosition(float tilt, float heading)
{
    auto viewport = control->Map().Viewport();
    // From 75 degrees, 10 more end at a limit of 80. That limit mustn't be negative, as clamp
    // needs its bounds in order. The heading is passed on without limits.
    viewport.Tilt = std::clamp(tilt, 0.f, maxRotationX);
    viewport.Heading = heading;
    viewport.Distance = distance;
    control->Map().SetViewport(viewport);
}

MemberTable const& MapCameraOrbitController::Members()
{
    static auto const table = MemberTable::Of<MapCameraOrbitController>({
        Field<&MapCameraOrbitController::control>(),
        Field<&MapCameraOrbitController::distance>(),
        Field<&MapCameraOrbitController::maxRotationX>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<MapCameraOrbitController>("MapCameraOrbitController");

}
