#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

namespace Lark::Stage {

// What a routine waits for. Only EndOfFrame completes in the frame in which it started.
struct RoutineWait {
    enum class Kind { NextFrame, RealSeconds, GameSeconds, EndOfFrame, Condition };

    Kind Until = Kind::NextFrame;
    float Seconds = 0;
    std::function<bool()> IsOver;
};

inline RoutineWait NextFrame() { return {}; }
// Real time, which neither scales nor pauses.
inline RoutineWait WaitSeconds(float seconds) { return {RoutineWait::Kind::RealSeconds, seconds, {}}; }
// The stage's time, which can be slowed down and stopped.
inline RoutineWait WaitGameSeconds(float seconds) { return {RoutineWait::Kind::GameSeconds, seconds, {}}; }
// After everything has been drawn.
inline RoutineWait EndOfFrame() { return {RoutineWait::Kind::EndOfFrame, 0, {}}; }
// The condition is checked once a frame.
inline RoutineWait WaitUntil(std::function<bool()> isOver)
{
    return {RoutineWait::Kind::Condition, 0, std::move(isOver)};
}

// A coroutine that runs over frames and belongs to a component:
//
//     Routine Banner::Blink()
//     {
//         SetAlpha(0);
//         co_await WaitSeconds(0.5f);
//         SetAlpha(1);
//     }
//     ...
//     StartRoutine(Blink());
//
// It is a member function, or a free one that takes its arguments by value; never a lambda with captures.
class Routine {
public:
    struct promise_type {
        RoutineWait Wait;
        std::exception_ptr Failure;

        Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() const noexcept { return {}; }
        std::suspend_always final_suspend() const noexcept { return {}; }
        void return_void() const {}
        void unhandled_exception() { Failure = std::current_exception(); }
        std::suspend_always await_transform(RoutineWait wait)
        {
            Wait = std::move(wait);
            return {};
        }
        // Waits for the end of another routine, or of anything else that can tell whether it is completed.
        template<typename T>
            requires requires(T const& awaited) { awaited.IsCompleted(); }
        std::suspend_always await_transform(T awaited)
        {
            Wait = WaitUntil([awaited = std::move(awaited)] { return awaited.IsCompleted(); });
            return {};
        }
    };

    Routine() = default;
    Routine(Routine&& other) noexcept : _coroutine(std::exchange(other._coroutine, {})) {}
    Routine& operator=(Routine&& other) noexcept
    {
        std::swap(_coroutine, other._coroutine);
        return *this;
    }
    ~Routine()
    {
        if (_coroutine)
            _coroutine.destroy();
    }

    explicit operator bool() const { return bool(_coroutine); }
    bool IsDone() const { return !_coroutine || _coroutine.done(); }
    promise_type& Promise() const { return _coroutine.promise(); }
    void Resume() const { _coroutine.resume(); }

private:
    explicit Routine(std::coroutine_handle<promise_type> coroutine) : _coroutine(coroutine) {}

    std::coroutine_handle<promise_type> _coroutine;
};

struct RunningRoutine;

// Names a started routine, for stopping it or for waiting until it has ended.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<RunningRoutine> running) : _running(std::move(running)) {}

    bool IsCompleted() const; // Ended, failed or stopped; also true for an empty handle.

private:
    friend class Component;
    friend class Scene;

    std::shared_ptr<RunningRoutine> _running;
};

}
