/*
 * Runs frames and works out how long to sleep between them. RunFrame has to come first: it notes
 * whether the scene drew and collects the wake requests made during the step, and SecondsToSleep
 * then reads both. The wake time is static, shared by all pacers, so that components can set it
 * without knowing one.
 */
#include "Stage/FramePacer.h"

#include "Core/MainLoop.h"
#include "Stage/Scene.h"

#include <algorithm>

namespace Lark::Stage {

namespace {

constexpr double SecondsUntilIdle = 0.5;
constexpr double LongestSleep = 1;
constexpr int QueuedFrames = 3; // A screen takes so many at once before drawing has to wait for it.

double s_wakeTime = 0;

}

FramePacer::FramePacer(Scene& scene) : _scene(scene), _frameStart(MainLoop::Now()), _lastChange(_frameStart) {}

void FramePacer::WakeWithin(double seconds) { s_wakeTime = std::min(s_wakeTime, MainLoop::Now() + seconds); }

void FramePacer::NoteInput() { _lastChange = MainLoop::Now(); }

void FramePacer::RunFrame()
{
    _frameStart = MainLoop::Now();
    // Reset before the step, or the requests made during it would be lost. They can only bring
    // this time forward.
    s_wakeTime = _frameStart + LongestSleep;
    auto const drawn = _scene.DrawnFrames();
    MainLoop::StepFrame();
    _hasDrawn = _scene.DrawnFrames() != drawn;
    if (!_hasDrawn)
        return;
    _lastChange = MainLoop::Now();
    _shownUntil = std::max(_shownUntil, _lastChange) + 1 / RefreshRate;
}

bool FramePacer::IsIdle() const { return MainLoop::Now() - _lastChange > SecondsUntilIdle; }

double FramePacer::SecondsToSleep() const
{
    // With a screen of 60 Hz and five refreshes still to show, this sleeps for two of them, about
    // 33 ms.
    if (_hasDrawn) // Drawing has waited for the screen already, but not in most virtual machines.
        return std::max(0.0, _shownUntil - QueuedFrames / RefreshRate - MainLoop::Now());
    auto next = _frameStart + 1.0 / std::max(_scene.FrameRate, 1);
    // A timer can delay the next frame but not hasten it: at 60 frames per second, one due in 0.3
    // s is waited for, one due in 5 ms still gets the usual 17 ms.
    if (IsIdle())
        next = std::max(next, std::min(s_wakeTime, MainLoop::GetNextDue().value_or(s_wakeTime)));
    return std::max(0.0, next - MainLoop::Now());
}

}
