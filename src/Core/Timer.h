#pragma once

#include <functional>

#include "Core/Handle.h"
#include "Core/Task.h"

namespace Lark {

// Counts up to a number of seconds, and reports its progress once a frame.
class Timer : public Trackable {
public:
    explicit Timer(float seconds); // More than 0.

    void Start(); // From the beginning, also while it runs.
    void Reset(); // Stops it and goes back to 0.
    void Dispose(); // Stops it. The progress stays where it is.

    float Progress() const { return _progress; } // From 0 to 1.
    void SetProgress(float progress);
    bool IsCompleted() const { return _isCompleted; } // Still false while the callbacks run.

    std::function<void()> OnProgress;
    std::function<void()> OnCompleted;

private:
    Task<> Run(int run);

    float _seconds;
    float _progress = 0;
    bool _isCompleted = false;
    int _run = 0; // Identifies the latest run; earlier runs stop when they see that it has changed.
};

}
