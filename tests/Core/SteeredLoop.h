#pragma once

#include "Core/MainLoop.h"

namespace Lark::Testing {

// Frames of a tenth of a second, or of another length, and nothing left behind for the next test.
struct SteeredLoop {
    explicit SteeredLoop(double secondsPerFrame = 0.1) { MainLoop::SteerClock(secondsPerFrame); }
    ~SteeredLoop()
    {
        MainLoop::Shutdown();
        MainLoop::SteerClock(0);
    }
    SteeredLoop(SteeredLoop const&) = delete;

    void Step(int frames)
    {
        while (frames-- > 0)
            MainLoop::StepFrame();
    }
};

}
