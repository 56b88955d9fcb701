#pragma once

#include <utility>

#include "Core/Latest.h"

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

}
