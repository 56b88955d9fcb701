/*
 * Numbers the calls, and after the delay runs a callback only if its number is still the newest.
 */
#include "Core/Debouncer.h"

#include "Core/TaskUtils.h"

namespace Lark {

void Debouncer::Do(std::function<void()> callback) { TaskUtils::Forget(RunLater(std::move(callback), ++_calls)); }

Task<> Debouncer::RunLater(std::function<void()> callback, int call)
{
    co_await TaskUtils::SafeDelay(_delayMilliseconds);
    if (call == _calls)
        callback();
}

}
