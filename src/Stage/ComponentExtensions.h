#pragma once

#include "Core/DateTime.h"
#include "Stage/Component.h"

#include <functional>

namespace Lark::Stage::ComponentExtensions {

inline void SetEnabled(Component* component, bool isEnabled)
{
    if (component)
        component->SetEnabled(isEnabled);
}
template<std::derived_from<Component> T>
void SetEnabled(Handle<T> const& component, bool isEnabled)
{
    SetEnabled(component.Get(), isEnabled);
}

// These run as routines of the component: the action is skipped if its node is deactivated first.

RoutineHandle RunActionAfter(
    Component* component, TimeSpan time, std::function<void()> action); // Real time, at least a frame.
RoutineHandle RunActionAfterFrames(Component* component, int frames, std::function<void()> action); // At least one.

// Lays the component's node out now and once more a little later.
void RebuildLayoutNextFrame(Component* component, std::function<void()> whenDone = {});
void RebuildLayoutEndOfFrame(Component* component, std::function<void()> whenDone = {});

}
