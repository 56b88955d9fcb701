#pragma once

#include "Core/Event.h"
#include "Stage/Component.h"

namespace Lark::Maps {

class GPSTileSetControl;

// Turns the map's camera for two twisting fingers, and tilts it for three that move up or down.
class MapCameraOrbitController final : public Stage::Component {
public:
    static MemberTable const& Members();

    struct Locks {
        bool LockPan = false; // The heading.
        bool LockTilt = false;
    };
    void SetLocks(Locks locks); // A locked axis goes back to 0.

    void OnTwist(float degrees);
    void OnDrag(Stage::Vec2 pixels);

    Event<> OnChangedByInput;

protected:
    void OnCreate() override;

private:
    void UpdateCameraPosition(float tilt, float heading);

    Handle<GPSTileSetControl> control;
    float distance = 1000;
    float maxRotationX = 80; // The largest tilt.

    Locks _locks;
    Subscriptions _gestures;
};

}
