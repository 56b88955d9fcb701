#pragma once

#include "Core/Cancellation.h"
#include "Core/DateTime.h"
#include "Core/Task.h"

namespace Lark::TaskUtils {

// Waits at least a millisecond. If the token is cancelled, it throws OperationCancelled in a later frame.
Task<> SafeDelay(int milliseconds, CancellationToken token = {});
Task<> SafeDelay(TimeSpan time, CancellationToken token = {}); // 24 days at most.

// Fire and forget: marks that the task is deliberately not awaited, and logs it if it fails.
template<typename T>
void Forget(Task<T> const&)
{
}

}
