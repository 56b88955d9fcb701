#pragma once

#include "Core/Handle.h"
#include "Stage/Node.h"
#include "Stage/Routine.h"

namespace Lark {

class EnumNames;   // Core/EnumNames.h
class MemberTable; // Core/MemberTable.h

}

namespace Lark::Stage {

// Gives a node its appearance or behaviour. Derive from it, override the lifecycle callbacks that you need, and
// register the type with ComponentType so that templates can use it.
//
// A component is created once, enabled and disabled whenever it or its node is switched on or off, and destroyed once.
// Its methods may be called before it has ever been enabled.
class Component : public Trackable {
public:
    virtual ~Component() = default;
    Component(Component const&) = delete;
    Component& operator=(Component const&) = delete;

    Node* GetNode() const { return _node; }
    Scene& GetScene() const { return _node->GetScene(); }

    bool IsEnabled() const { return _isEnabled; }
    void SetEnabled(bool isEnabled);
    bool IsActiveAndEnabled() const { return _isRunning; }

    template<typename T>
    T* GetComponent() const
    {
        return _node->GetComponent<T>();
    }

    // Takes the component off its node, at the end of the frame or at once.
    void Destroy();
    void DestroyNow();

    // ---- Routines: see Routine.h. The first step runs inside this call. They end when the node is deactivated or the
    // component destroyed, not when the component is disabled. On an inactive node nothing runs at all.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutine(RoutineHandle const& routine);
    void StopRoutines();

protected:
    Component() = default;

    // ---- Lifecycle callbacks, in this order. Overrides needn't call Component's own versions.

    virtual void OnCreate() {} // Once, after the template is instantiated; on inactive nodes too.
    virtual void OnEnable() {} // Synchronously, when the node or the component is switched on.
    virtual void OnStart() {} // Once, in the first frame after the first enabling, before its updates.
    virtual void OnUpdate() { _wantsUpdate = false; } // Every frame while enabled. Free unless overridden.
    virtual void OnLateUpdate() { _wantsLateUpdate = false; } // The same after all updates, routines and tweens.
    virtual void OnDisable() {}
    virtual void OnDestroy() {} // Once; its references may already be null.

    // ---- Notifications, sent synchronously by the call that causes them.

    virtual void OnRectChanged() {} // The node's size has changed.
    virtual void OnBeforeParentChanged() {} // The node, or one above it, is about to move in the tree.
    virtual void OnParentChanged() {}

private:
    friend class Building;
    friend class Node;
    friend class Scene;

    void RefreshState(); // Calls OnEnable or OnDisable if the state has changed.
    void Run(void (Component::*step)()); // Catches and logs exceptions.
    void Create();
    void End();

    Node* _node = nullptr;
    bool _isEnabled = true;
    bool _isCreated = false;
    bool _isRunning = false;
    bool _isStarted = false;
    bool _isDestroyed = false;
    bool _wantsUpdate = true;
    bool _wantsLateUpdate = true;
    bool _isInUpdates = false;
    bool _isInLateUpdates = false;
    bool _hasRoutines = false;
};

// ---- Templates of Node that need the above

template<typename T>
T* Node::GetComponent() const
{
    for (auto const& component : _components) {
        if (auto const found = dynamic_cast<T*>(component.get()))
            return found;
    }
    return nullptr;
}

template<typename T>
T* Node::GetOrAddComponent()
{
    auto const found = GetComponent<T>();
    return found ? found : AddComponent<T>();
}

template<typename T>
std::vector<T*> Node::GetComponents() const
{
    std::vector<T*> result;
    for (auto const& component : _components) {
        if (auto const found = dynamic_cast<T*>(component.get()))
            result.push_back(found);
    }
    return result;
}

template<typename T>
T* Node::GetComponentInChildren(bool includesInactive) const
{
    if (!includesInactive && !_isActiveInHierarchy)
        return nullptr;
    if (auto const found = GetComponent<T>())
        return found;
    for (auto const& child : _children) {
        if (auto const found = child->GetComponentInChildren<T>(includesInactive))
            return found;
    }
    return nullptr;
}

template<typename T>
std::vector<T*> Node::GetComponentsInChildren(bool includesInactive) const
{
    if (!includesInactive && !_isActiveInHierarchy)
        return {};
    auto result = GetComponents<T>();
    for (auto const& child : _children) {
        auto const found = child->GetComponentsInChildren<T>(includesInactive);
        result.insert(result.end(), found.begin(), found.end());
    }
    return result;
}

template<typename T>
T* Node::GetComponentInParent() const
{
    for (auto node = this; node; node = node->_parent) {
        if (auto const found = node->GetComponent<T>())
            return found;
    }
    return nullptr;
}

}
