/*
 * Measures time in a coroutine that reports the elapsed share and then waits briefly. Start, Reset
 * and Dispose raise the run number, and a coroutine whose own number is outdated returns.
 * Callbacks may restart, stop or destroy the timer, so Run checks again after each one.
 */
#include "Core/Timer.h"

#include <algorithm>
#include <stdexcept>

#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"

namespace Lark {

namespace {

// A copy, because it may replace itself or destroy its timer.
void Raise(std::function<void()> callback)
{
    if (callback)
        callback();
}

}

Timer::Timer(float seconds) : _seconds(seconds)
{
    // Written as a negation so that NaN is refused too.
    if (!(seconds > 0))
        throw std::invalid_argument("Time to wait has to be positive number");
}

void Timer::Start()
{
    // Reset raises OnProgress, which may destroy this timer.
    Handle<Timer> const self(this);
    Reset();
    if (self)
        TaskUtils::Forget(Run(++_run));
}

void Timer::Reset()
{
    Dispose();
    _isCompleted = false;
    SetProgress(0);
}

void Timer::Dispose() { ++_run; }

void Timer::SetProgress(float progress)
{
    _progress = progress;
    Raise(OnProgress);
}

Task<> Timer::Run(int run)
{
    auto const isCurrent = [self = Handle<Timer>(this), run] { return self && self->_run == run; };

    double const start = MainLoop::Now();
    for (float elapsed = 0; elapsed < _seconds;) {
        elapsed = float(MainLoop::Now() - start);
        SetProgress(std::min(elapsed / _seconds, 1.f));
        if (!isCurrent())
            co_return;
        co_await TaskUtils::SafeDelay(1);
        if (!isCurrent())
            co_return;
    }

    Raise(OnCompleted);
    if (isCurrent())
        SetProgress(1);
    // If a callback has restarted the timer, the new run mustn't be marked as completed by the old
    // one.
    if (isCurrent())
        _isCompleted = true;
}

}
