/*
 * Ends tasks and then resumes or destroys the coroutines that wait for them. Every unfinished
 * coroutine is a node in one linked list, so that shutdown can reach it. Finish wakes the waiting
 * frames first and runs the callbacks after them; a frame whose owner is gone is destroyed
 * instead, which ends its own task as cancelled and so informs the next ones in the chain. Nothing
 * here takes a lock: other threads must come through RunOnUiThread.
 */
#include "Core/Task.h"

#include "Core/MainLoop.h"
#include "Core/UnhandledExceptions.h"

#include <string>

namespace Lark::Detail {

namespace {

TaskFrame*& FirstFrame()
{
    static TaskFrame* first = nullptr;
    return first;
}

}

TaskState::~TaskState()
{
    // Only Check marks a failure as observed, so one that was neither awaited nor asked for by
    // Value is reported here.
    if (_end == End::Failure && !_isObserved)
        ReportUnhandled("A task that nobody waited for", _failure);
}

void TaskState::Check() const
{
    _isObserved = true;
    if (_end == End::Failure)
        std::rethrow_exception(_failure);
    if (_end != End::Value)
        throw TaskCancelled();
}

void TaskState::Finish(End end, std::exception_ptr failure)
{
    if (HasEnded())
        return;
    // Set before anyone resumes: their Check reads it, and a nested Finish returns early.
    _end = end;
    _failure = std::move(failure);
    _isFinishing = true;
    // Each of them may drop others.
    while (!_waiting.empty()) {
        auto& frame = *_waiting.front();
        // Removed before it resumes, because the frame may be gone when Resume returns.
        _waiting.erase(_waiting.begin());
        frame.Resume();
    }
    _isFinishing = false;
    for (auto const& callback : std::exchange(_callbacks, {}))
        callback();
}

void TaskState::Abandon()
{
    if (HasEnded())
        return;
    // A destroyed frame takes itself off the list.
    while (!_waiting.empty())
        _waiting.front()->Destroy();
    Finish(End::Cancelled);
}

void TaskState::AddCallback(std::function<void()> callback)
{
    if (HasEnded())
        callback();
    else
        _callbacks.push_back(std::move(callback));
}

TaskFrame::TaskFrame(std::coroutine_handle<> handle, Trackable const* owner)
    : _handle(handle), _owner(owner ? Watch(*owner) : Watch()), _next(FirstFrame())
{
    // New frames go to the front, so DestroyAll starts with the newest.
    if (_next)
        _next->_previous = this;
    FirstFrame() = this;
}

TaskFrame::~TaskFrame()
{
    (_previous ? _previous->_next : FirstFrame()) = _next;
    if (_next)
        _next->_previous = _previous;
}

void TaskFrame::Resume()
{
    if (_owner.IsSet() && !_owner.IsAlive())
        Destroy();
    else
        _handle.resume();
}

void TaskFrame::Destroy()
{
    // Destroying the handle deletes this object too. The local copy keeps the state alive for
    // Finish, and no member may be used after that.
    auto const state = GetState();
    _handle.destroy();
    state->Finish(TaskState::End::Cancelled);
}

void TaskFrame::DestroyAll()
{
    // Those who wait for a destroyed one are told that it was cancelled and may end in their own way.
    while (FirstFrame())
        FirstFrame()->Destroy();
}

void RunOnUiThread(std::function<void()> action)
{
    if (MainLoop::IsUiThread())
        action();
    else
        MainLoop::Post(std::move(action));
}

}
