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
    bool HasDrawn() const { return _hasDrawn; } // In the last frame.
    double
    SecondsToSleep() const; // Unless that has drawn, a posted callback ends the sleep earlier; so does input when idle.

    double RefreshRate = 60; // Of the screen. Nothing is drawn more often.

private:
    Scene& _scene;
    double _frameStart;
    double _lastChange; // When something was last drawn or input last arrived.
    double _shownUntil = 0; // When the screen will have shown all that was drawn, each frame for one refresh.
    bool _hasDrawn = false;
};

}
