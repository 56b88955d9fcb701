#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <type_traits>

#include "Core/Cancellation.h"
#include "Core/Exceptions.h"
#include "Core/Task.h"

namespace Lark {

// The UI thread's event loop: runs posted callbacks and resumes waiting tasks. A wait never completes in the frame in
// which it started.
namespace MainLoop {

bool IsUiThread();

// Runs in the next frame's continuation step. From any thread; wakes a sleeping loop.
void Post(std::function<void()> action);

// Seconds since the start. Neither scaled nor paused.
double Now();

// Waits at least a millisecond. If the token is cancelled, the task is cancelled in a later frame.
Task<> Delay(int milliseconds, CancellationToken token = {});
Task<> NextFrame();
// Completes after this frame has been drawn, or after the next one if drawing has already happened.
Task<> EndOfFrame();

// Runs work on a worker thread. It must not touch the UI thread's data.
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

// Marks, while it exists, that the UI thread expects a result from another thread or a server, so that tests with a
// simulated clock know to wait for it.
class OutsideWork {
public:
    OutsideWork();
    ~OutsideWork();
    OutsideWork(OutsideWork const&) = delete;
    OutsideWork& operator=(OutsideWork const&) = delete;
};
bool HasOutsideWork(); // Includes work on worker threads.
void SleepUntilPost(double seconds); // At most this many real seconds.

// For the code that runs the frames, to be called in this order.
void BeginFrame();
void RunContinuations(); // Runs posted callbacks and resumes waits that are due.
void RunEndOfFrame();
uint64_t GetFrame();

// When the next wait is due, in seconds as Now counts them; none while nothing waits for time.
// A frame that is wanted at once answers the current time.
std::optional<double> GetNextDue();
void SetWakeUp(std::function<void()> wakeUp); // Called from any thread when something was posted.

// Sets the function that StepFrame runs, such as a scene's frame. Without one it only runs continuations and
// end-of-frame waits.
void SetFrame(std::function<void()> frame);

void StepFrame();
void RunUntil(std::function<bool()> const& isDone); // Steps frames, sleeping in between.
template<typename T>
T RunUntilEnd(Task<T> task)
{
    RunUntil([&task] { return task.IsCompleted(); });
    return task.Value();
}

// Simulates time: only StepFrame advances the clock, by the given seconds. 0 restores the real clock.
void SteerClock(double secondsPerFrame);
void AdvanceClock(double seconds);

// Stops the workers and destroys suspended coroutines. The loop can be used again afterwards.
void Shutdown();

}

}
