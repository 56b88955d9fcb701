#pragma once

#include "Stage/Component.h"

namespace Lark::Stage {

// A routine that was started, as the scene keeps it.
struct RunningRoutine {
    Routine Body;
    Component* Owner = nullptr; // Stops it before it is destroyed.
    uint64_t BegunIn = 0; // Frame in which the current wait began.
    double Due = 0;             // When a wait for time ends.
    bool IsResuming = false;
    bool IsOver = false;

    void Stop();
};

}
