#pragma once

#include <functional>
#include <utility>

#include "Core/Latest.h"
#include "Core/TaskUtils.h"

namespace Lark::Shell {

// All waits of the open page. The router overtakes them when the golfer leaves it.
inline Latest& PageWaits()
{
    static Latest waits;
    return waits;
}

// For services and functions that belong to no component, and go to another page, open something or change the current
// game with the server's answer. Where the golfer leaves the page first, the caller ends here, as with a
// Stage::LatestLoad:
//
//     auto const game = co_await WhilePageIsOpen(Find(id));
//     Router::Next(...);
template<typename T>
Task<T> WhilePageIsOpen(Task<T> task)
{
    return PageWaits().Also(std::move(task));
}

// For who takes a callback: it does nothing once the golfer has left the page that is open now.
inline std::function<void()> WhilePageIsOpen(std::function<void()> callback)
{
    TaskSource<> const called;
    auto const call = [](Task<> whenCalled, std::function<void()> action) -> Task<> {
        co_await whenCalled;
        action();
    };
    TaskUtils::Forget(call(WhilePageIsOpen(called.GetTask()), std::move(callback)));
    return [called] { called.SetCompleted(); };
}

}
