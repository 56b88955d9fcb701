#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "Core/Handle.h"

namespace Lark {

// What awaiting a cancelled task throws.
class TaskCancelled : public std::exception {
public:
    char const* what() const noexcept override { return "The task was cancelled."; }
};

// Thrown by work that stops itself because its token was cancelled: a failure, not a cancelled task.
class OperationCancelled : public std::exception {
public:
    char const* what() const noexcept override { return "The operation was cancelled."; }
};

namespace Detail {

class TaskFrame;

// A task's state, shared by the coroutine and all copies of the Task. For the UI thread only.
class TaskState {
public:
    enum class End { None, Value, Failure, Cancelled };

    TaskState() = default;
    TaskState(TaskState const&) = delete;
    ~TaskState();

    bool HasEnded() const { return _end != End::None; }
    End GetEnd() const { return _end; }
    bool IsFinishing() const { return _isFinishing; }

    // Throws if the task failed or was cancelled.
    void Check() const;

    // Only the first call has an effect. Awaiting coroutines resume inside this call, so the caller must hold a
    // reference.
    void Finish(End end, std::exception_ptr failure = nullptr);
    // Ends it as cancelled, but whoever waits is destroyed instead of going on.
    void Abandon();

    void AddWaiting(TaskFrame& frame) { _waiting.push_back(&frame); }
    void RemoveWaiting(TaskFrame& frame) { std::erase(_waiting, &frame); }
    void AddCallback(std::function<void()> callback);

private:
    End _end = End::None;
    bool _isFinishing = false;
    mutable bool _isObserved = false;
    std::exception_ptr _failure;
    std::vector<TaskFrame*> _waiting;
    std::vector<std::function<void()>> _callbacks;
};

template<typename T>
struct ValueState : TaskState {
    std::optional<T> Value;
};
template<>
struct ValueState<void> : TaskState {};

// An unfinished coroutine. A frame is destroyed when it finishes, when its owner is gone, or at shutdown, whichever
// comes first.
class TaskFrame {
public:
    TaskFrame(std::coroutine_handle<> handle, Trackable const* owner);
    TaskFrame(TaskFrame const&) = delete;
    virtual ~TaskFrame();

    void Resume();
    void Destroy(); // Only while it waits. Its task ends as cancelled.

    // Destroys all suspended coroutines.
    static void DestroyAll();

protected:
    virtual std::shared_ptr<TaskState> GetState() const = 0;

private:
    std::coroutine_handle<> _handle;
    Watch _owner;
    TaskFrame* _previous = nullptr;
    TaskFrame* _next = nullptr;
};

template<typename T>
class TaskPromise;

}

// The result of asynchronous work. A coroutine that returns a Task starts immediately and resumes on the UI thread.
// Copies refer to the same work, which continues even if all copies are discarded.
//
// A member coroutine of a Trackable object (such as a component) isn't resumed once that object is destroyed. Pass
// parameters by value: a reference may dangle after the first co_await.
template<typename T = void>
class Task {
public:
    using promise_type = Detail::TaskPromise<T>;
    using ValueType = T;

    // An already completed task.
    template<typename U = T>
        requires(!std::is_void_v<U> && std::is_convertible_v<U, T>)
    static Task FromValue(U value)
    {
        auto state = std::make_shared<Detail::ValueState<T>>();
        state->Value.emplace(std::move(value));
        state->Finish(Detail::TaskState::End::Value);
        return Task(std::move(state));
    }
    static Task Completed()
        requires std::is_void_v<T>
    {
        auto state = std::make_shared<Detail::ValueState<T>>();
        state->Finish(Detail::TaskState::End::Value);
        return Task(std::move(state));
    }

    explicit Task(std::shared_ptr<Detail::ValueState<T>> state) : _state(std::move(state)) {}

    bool IsCompleted() const { return _state->HasEnded(); } // With a value, a failure or a cancellation.
    bool IsFaulted() const { return _state->GetEnd() == Detail::TaskState::End::Failure; }
    bool IsCancelled() const { return _state->GetEnd() == Detail::TaskState::End::Cancelled; }

    // The value of a completed task, without waiting. Throws if it failed or was cancelled.
    std::add_lvalue_reference_t<T const> Value() const
    {
        _state->Check();
        if constexpr (!std::is_void_v<T>)
            return *_state->Value;
    }

    // Called once when the task has ended, at once if it has already.
    void OnEnd(std::function<void()> callback) const { _state->AddCallback(std::move(callback)); }

    std::shared_ptr<Detail::ValueState<T>> const& GetState() const { return _state; }

private:
    std::shared_ptr<Detail::ValueState<T>> _state;
};

namespace Detail {

template<typename T>
class TaskAwaiter {
public:
    TaskAwaiter(std::shared_ptr<ValueState<T>> state, TaskFrame& frame) : _state(std::move(state)), _frame(frame) {}
    TaskAwaiter(TaskAwaiter const&) = delete;
    ~TaskAwaiter()
    {
        if (_isWaiting)
            _state->RemoveWaiting(_frame);
    }

    bool await_ready() const { return _state->HasEnded(); }
    void await_suspend(std::coroutine_handle<>)
    {
        _isWaiting = true;
        _state->AddWaiting(_frame);
    }
    T await_resume()
    {
        _isWaiting = false;
        _state->Check();
        if constexpr (!std::is_void_v<T>) {
            // Nobody else can ask for the value when only this wait holds the task, and perhaps who ends it right now.
            bool const isLast = _state.use_count() == (_state->IsFinishing() ? 2 : 1);
            if constexpr (std::is_copy_constructible_v<T>) {
                if (!isLast)
                    return *_state->Value;
            }
            return std::move(*_state->Value);
        }
    }

private:
    std::shared_ptr<ValueState<T>> _state;
    TaskFrame& _frame;
    bool _isWaiting = false;
};

template<typename T>
class TaskPromiseBase : public TaskFrame {
public:
    TaskPromiseBase(std::coroutine_handle<> handle, Trackable const* owner) : TaskFrame(handle, owner) {}

    Task<T> get_return_object() { return Task<T>(_state); }
    std::suspend_never initial_suspend() const noexcept { return {}; }

    // The frame is gone before the task ends, so that whoever goes on finds its captures released.
    auto final_suspend() noexcept
    {
        struct End {
            TaskPromiseBase& Promise;
            bool await_ready() const noexcept { return false; }
            void await_suspend(std::coroutine_handle<> handle) const noexcept
            {
                auto const state = std::move(Promise._state);
                auto const end = Promise._end;
                auto const failure = std::move(Promise._failure);
                handle.destroy();
                state->Finish(end, failure);
            }
            void await_resume() const noexcept {}
        };
        return End{*this};
    }

    void unhandled_exception()
    {
        try {
            throw;
        } catch (TaskCancelled const&) {
            _end = TaskState::End::Cancelled;
        } catch (...) {
            _end = TaskState::End::Failure;
            _failure = std::current_exception();
        }
    }

    template<typename U>
    TaskAwaiter<U> await_transform(Task<U> task)
    {
        return TaskAwaiter<U>(std::shared_ptr<ValueState<U>>(task.GetState()), *this);
    }

protected:
    std::shared_ptr<TaskState> GetState() const override { return _state; }

    std::shared_ptr<ValueState<T>> _state = std::make_shared<ValueState<T>>();
    TaskState::End _end = TaskState::End::Value;
    std::exception_ptr _failure;
};

// A coroutine's first argument is the object whose member it is: if that can be tracked, it owns the coroutine.
inline Trackable const* OwnerAmong() { return nullptr; }
template<typename First, typename... Rest>
Trackable const* OwnerAmong(First const& first, Rest const&...)
{
    if constexpr (std::is_base_of_v<Trackable, First>)
        return &first;
    else
        return nullptr;
}

template<typename T>
class TaskPromise final : public TaskPromiseBase<T> {
public:
    template<typename... Args>
    explicit TaskPromise(Args const&... args)
        : TaskPromiseBase<T>(std::coroutine_handle<TaskPromise>::from_promise(*this), OwnerAmong(args...))
    {
    }

    template<typename U = T>
    void return_value(U&& value)
    {
        this->_state->Value.emplace(std::forward<U>(value));
    }
};

template<>
class TaskPromise<void> final : public TaskPromiseBase<void> {
public:
    template<typename... Args>
    explicit TaskPromise(Args const&... args)
        : TaskPromiseBase<void>(std::coroutine_handle<TaskPromise>::from_promise(*this), OwnerAmong(args...))
    {
    }

    void return_void() const {}
};

// Runs on the UI thread: at once when called there, else in its next frame.
void RunOnUiThread(std::function<void()> action);

}

// A task that is completed manually, from any thread. Only the first completion has an effect.
template<typename T = void>
class TaskSource {
public:
    Task<T> GetTask() const { return Task<T>(_state); }

    template<typename U = T>
        requires(!std::is_void_v<U>)
    void SetValue(U value) const
    {
        Detail::RunOnUiThread([state = _state, value = std::make_shared<U>(std::move(value))] {
            if (state->HasEnded())
                return;
            state->Value.emplace(std::move(*value));
            state->Finish(Detail::TaskState::End::Value);
        });
    }
    void SetCompleted() const
        requires std::is_void_v<T>
    {
        Detail::RunOnUiThread([state = _state] { state->Finish(Detail::TaskState::End::Value); });
    }
    void SetException(std::exception_ptr failure) const
    {
        Detail::RunOnUiThread([state = _state, failure = std::move(failure)] {
            state->Finish(Detail::TaskState::End::Failure, failure);
        });
    }
    void SetCancelled() const
    {
        Detail::RunOnUiThread([state = _state] { state->Finish(Detail::TaskState::End::Cancelled); });
    }

private:
    std::shared_ptr<Detail::ValueState<T>> _state = std::make_shared<Detail::ValueState<T>>();
};

}
