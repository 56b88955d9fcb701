/*
 * Starts, resumes and stops the routines of components. StartRoutine lists a routine in the scene
 * and runs it to its first wait; after that RunRoutines, called twice a frame, resumes those whose
 * wait is over. Resume notes when each new wait began and when it is due. Stopping only marks the
 * entry as over, and it leaves the list later.
 */
#include "Stage/Routine.h"

#include "Core/MainLoop.h"
#include "Core/UnhandledExceptions.h"
#include "Stage/FramePacer.h"
#include "Stage/RunningRoutine.h"
#include "Stage/Scene.h"

namespace Lark::Stage {

bool RoutineHandle::IsCompleted() const { return !_running || _running->IsOver; }

RoutineHandle Component::StartRoutine(Routine routine)
{
    // A refused routine is destroyed without having run, and the empty handle counts as completed.
    if (!routine || _isDestroyed || !_node->IsActiveInHierarchy())
        return {};
    auto const running = std::make_shared<RunningRoutine>();
    running->Body = std::move(routine);
    running->Owner = this;
    _hasRoutines = true;
    // Listed before it first runs, so that StopRoutines finds it even when called from its own
    // body.
    GetScene()._routines.push_back(running);
    GetScene().Resume(*running);
    return RoutineHandle(running);
}

void Component::StopRoutine(RoutineHandle const& routine)
{
    if (routine._running)
        routine._running->Stop();
}

void Component::StopRoutines()
{
    if (!_hasRoutines)
        return;
    _hasRoutines = false;
    auto const routines = GetScene()._routines; // Captures that go may stop others.
    for (auto const& routine : routines) {
        if (routine->Owner == this)
            routine->Stop();
    }
}

void RunningRoutine::Stop()
{
    IsOver = true;
    // A coroutine can't be destroyed while it runs. If it stops itself, Resume frees the body once
    // control is back.
    if (!IsResuming)
        Body = Routine();
}

void Scene::Resume(RunningRoutine& routine)
{
    routine.IsResuming = true;
    routine.Body.Resume();
    routine.IsResuming = false;
    if (!routine.IsOver && routine.Body.IsDone()) {
        routine.IsOver = true;
        if (auto const failure = routine.Body.Promise().Failure)
            ReportUnhandled("A routine", failure);
    }
    if (routine.IsOver) {
        routine.Body = Routine();
        return;
    }
    routine.BegunIn = _frameNumber;
    auto const& wait = routine.Body.Promise().Wait;
    // A wait of 0.5 seconds that begins at 10 is due at 10.5, on the clock that belongs to its
    // kind.
    routine.Due = (wait.Until == RoutineWait::Kind::GameSeconds ? _gameTime : MainLoop::Now()) + double(wait.Seconds);
}

void Scene::RunRoutines(bool isEndOfFrame)
{
    auto const isDue = [&](RunningRoutine const& routine) {
        auto const& wait = routine.Body.Promise().Wait;
        using enum RoutineWait::Kind;
        if ((wait.Until == EndOfFrame) != isEndOfFrame)
            return false;
        switch (wait.Until) {
        case EndOfFrame:
            return true;
        case NextFrame:
            // A wait that began in frame 7 ends in frame 8 at the earliest, even if it is for 0
            // seconds.
            return routine.BegunIn < _frameNumber;
        case RealSeconds:
            return routine.BegunIn < _frameNumber && routine.Due <= MainLoop::Now();
        case GameSeconds:
            return routine.BegunIn < _frameNumber && routine.Due <= _gameTime;
        case Condition:
            return wait.IsOver();
        }
        return false;
    };
    // What begins meanwhile is looked at next time.
    for (std::size_t i = 0, count = _routines.size(); i < count; ++i) {
        // A copy of the pointer, as a routine that starts another one may make the list
        // reallocate.
        auto const routine = _routines[i];
        if (!routine->IsOver && isDue(*routine))
            Resume(*routine);
    }
    std::erase_if(_routines, [](auto const& routine) { return routine->IsOver; });
    if (!isEndOfFrame)
        return;
    for (auto const& routine : _routines) {
        auto const until = routine->Body.Promise().Wait.Until;
        if (until == RoutineWait::Kind::RealSeconds)
            FramePacer::WakeWithin(routine->Due - MainLoop::Now());
        else if (until != RoutineWait::Kind::Condition) // The game time only passes in frames.
            FramePacer::WakeWithin(0);
    }
}

}
