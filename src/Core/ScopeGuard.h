#pragma once

#include <functional>
#include <utility>

#include "Core/Handle.h"

namespace Lark {

// Runs an action when its scope is left, also when a coroutine is overtaken. A coroutine may outlive its object, so
// the action is skipped once the owner is destroyed.
//
//     _spinner->SetActive(true);
//     ScopeGuard const hide(this, [this] { _spinner->SetActive(false); });
class [[nodiscard]] ScopeGuard {
public:
    ScopeGuard(Trackable const* owner, std::function<void()> action) : _owner(*owner), _action(std::move(action)) {}
    ScopeGuard(ScopeGuard const&) = delete;
    ScopeGuard& operator=(ScopeGuard const&) = delete;
    ~ScopeGuard()
    {
        if (_owner.IsAlive())
            _action();
    }

private:
    Watch _owner;
    std::function<void()> _action;
};

}
