#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <type_traits>

#include "Core/Cancellation.h"
#include "Core/Exceptions.h"
#include "Core/Task.h"

namespace Lark {

// The turns of the UI thread: what other threads hand over, and the waits of tasks.
// No wait ends in the frame that began it.
namespace MainLoop {

bool IsUiThread();

// Runs in the next frame's continuation step. From any thread; wakes a sleeping loop.
void Post(std::function<void()> action);

// Seconds since the start. Neither scaled nor paused.
double Now();

// Waits at least a millisecond. Cancelled with the token, then also in a later frame.
Task<> Delay(int milliseconds, CancellationToken token = {});
Task<> NextFrame();
Task<> EndOfFrame(); // After this frame has been drawn; after the next one when drawing is over.

// Runs work that touches nothing of the UI thread on another one.
void RunOnWorker(std::function<void()> work);

template<typename Fn, typename T = std::invoke_result_t<Fn>>
Task<T> RunInBackground(Fn work)
{
    TaskSource<T> const source;
    RunOnWorker([source, work = std::move(work)]() mutable {
        try {
            if constexpr (std::is_void_v<T>) {
                work();
                source.SetCompleted();
            } else {
                source.SetValue(work());
            }
        } catch (...) {
            source.SetException(std::current_exception());
        }
    });
    return source.GetTask();
}

// While one of these lives, another thread or a server is at work for the UI thread. A steered clock then has something
// to wait for.
class OutsideWork {
public:
    OutsideWork();
    ~OutsideWork();
    OutsideWork(OutsideWork const&) = delete;
    OutsideWork& operator=(OutsideWork const&) = delete;
};
bool HasOutsideWork(); // Workers count too.
void SleepUntilPost(double seconds); // Real ones, at most.

// For whoever drives the frames, in this order.
void BeginFrame();
void RunContinuations(); // What was posted, and the waits that are due.
void RunEndOfFrame();
uint64_t GetFrame();

// When the next wait is due, in seconds as Now counts them; none while nothing waits for time.
// A frame that is wanted at once answers the current time.
std::optional<double> GetNextDue();
void SetWakeUp(std::function<void()> wakeUp); // Called from any thread when something was posted.

// What StepFrame runs, a scene's whole frame for instance. None: the continuations and the end of the frame only.
void SetFrame(std::function<void()> frame);

void StepFrame();
void RunUntil(std::function<bool()> const& isDone); // Steps frames, sleeping in between.
template<typename T>
T RunUntilEnd(Task<T> task)
{
    RunUntil([&task] { return task.IsCompleted(); });
    return task.Value();
}

// Time stands still but for StepFrame, which then advances it by the given seconds. 0 gives the real clock back.
void SteerClock(double secondsPerFrame);
void AdvanceClock(double seconds);

// Ends the workers and destroys what still waits. The loop can be used again afterwards.
void Shutdown();

}

}
