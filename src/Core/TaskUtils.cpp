/*
 * Waits for a time by passing it to the main loop in whole milliseconds.
 */
#include "Core/TaskUtils.h"

#include <algorithm>
#include <climits>

#include "Core/MainLoop.h"

namespace Lark::TaskUtils {

Task<> SafeDelay(int milliseconds, CancellationToken token) { return MainLoop::Delay(milliseconds, std::move(token)); }

Task<> SafeDelay(TimeSpan time, CancellationToken token)
{
    // Clamped before the cast, because converting a double beyond int's range is undefined; -5
    // becomes 0.
    return SafeDelay(int(std::clamp(time.TotalMilliseconds(), 0.0, double(INT_MAX))), std::move(token));
}

}
