/*
 * Takes a component through its lifecycle. Create and SetEnabled change flags, and RefreshState
 * compares these with _isRunning to choose between OnEnable and OnDisable. Flags are set before
 * the callback runs, so a callback that calls back in here meets the new state.
 */
#include "Stage/Component.h"

#include "Core/MainLoop.h"
#include "Core/UnhandledExceptions.h"
#include "Stage/Scene.h"

#include <typeinfo>

namespace Lark::Stage {

void Component::Run(void (Component::*step)())
{
    try {
        (this->*step)();
    } catch (...) {
        ReportUnhandled("A step of " + _node->Path());
    }
}

void Component::Create()
{
    if (_isCreated || _isDestroyed)
        return;
    _isCreated = true;
    // OnCreate may destroy the component, so its members are touched again only if the handle
    // still holds.
    Handle<Component> const alive(this);
    Run(&Component::OnCreate);
    if (alive)
        RefreshState();
}

void Component::SetEnabled(bool isEnabled)
{
    _isEnabled = isEnabled;
    RefreshState();
}

void Component::RefreshState()
{
    bool const isNodeActive = _node->IsActiveInHierarchy();
    // Comes before the early return, because a disabled component can have routines too and its
    // _isRunning doesn't change here.
    if (!isNodeActive && _hasRoutines)
        StopRoutines();
    bool const shouldRun = _isCreated && !_isDestroyed && _isEnabled && isNodeActive;
    if (shouldRun == _isRunning)
        return;
    _isRunning = shouldRun;
    if (!shouldRun) {
        Run(&Component::OnDisable);
        return;
    }
    auto& scene = GetScene();
    if (!_isStarted)
        scene._starts.push_back(this);
    else
        scene.AddToUpdates(this);
    Run(&Component::OnEnable);
}

void Component::End()
{
    if (_isDestroyed)
        return;
    _isDestroyed = true;
    StopRoutines();
    if (_isRunning) {
        _isRunning = false;
        Run(&Component::OnDisable);
    }
    if (_isCreated)
        Run(&Component::OnDestroy);
    // Comes last, after OnDisable and OnDestroy have run.
    EndTracking();
}

void Component::Destroy()
{
    if (!_isDestroyed)
        GetScene()._dyingComponents.emplace_back(this);
}

void Component::DestroyNow()
{
    if (_isDestroyed)
        return;
    End();
    GetScene()._deadComponents.push_back(_node->Detach(this));
    GetScene().RequestDraw();
}

}
