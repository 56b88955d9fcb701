#pragma once

#include <utility>

#include "Core/Latest.h"
#include "Lark/Base/PerUser.h"

namespace Lark::Shell {

inline PerUser<Latest>& SessionWaits()
{
    static PerUser<Latest> waits;
    return waits;
}

// For who changes the signed-in golfer's record after a wait, or tells of a failure: the caller ends here once the golfer
// has gone, as somebody else may have the phone by then. The task itself goes on.
//
//     auto const error = co_await WhileSignedIn(Send(picture));
template<typename T>
Task<T> WhileSignedIn(Task<T> task)
{
    return SessionWaits()->Also(std::move(task));
}

}
