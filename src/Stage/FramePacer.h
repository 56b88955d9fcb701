#pragma once

#include <cstdint>

namespace Lark::Stage {

class Scene;

// Decides when the next frame runs: at the frame rate while something happens, otherwise when the next timer is due, and
// after a second at the latest.
class FramePacer {
public:
    explicit FramePacer(Scene& scene);

    // Asks for the next frame to come within this time. The request lasts for one frame. Tasks, routines and tweens
    // needn't call it; it is for an OnUpdate that waits for a point in time.
    static void WakeWithin(double seconds);

    void NoteInput();
    void RunFrame();

    bool IsIdle() const; // Nothing has been drawn or touched for a while.
    double SecondsToSleep() const; // Input and posted callbacks end the sleep earlier.

private:
    Scene& _scene;
    double _frameStart;
    double _lastChange; // When something was last drawn or input last arrived.
    bool _hasDrawn = false;
};

}
