/*
 * Turns single times into minute, day and second values, and answers questions about periods whose
 * ends may be missing.
 */
#include "Core/DateTimeExtensions.h"

#include <algorithm>

namespace Lark::DateTimeExtensions {

DateTime NormalizeForBackend(DateTime time)
{
    return DateTime(time.Year(), time.Month(), time.Day(), time.Hour(), time.Minute(), 0, time.Offset()).ToUtc();
}

// Moving both midnights to offset 0 leaves whole days between them: 23:00 on May 1 to 01:00 on May
// 2 gives 1.
int DaysBetween(DateTime from, DateTime to) { return (to.Date().WithOffset({}) - from.Date().WithOffset({})).Days(); }

int32_t ToIntTimestamp(DateTime time)
{
    // Clamps first, because casting a double outside the int32_t range is undefined.
    return int32_t(std::clamp(time.UnixSeconds(), double(INT32_MIN), double(INT32_MAX)));
}

bool IsBetween(DateTime time, std::optional<DateTime> start, std::optional<DateTime> end)
{
    return (!start || time > *start) && (!end || time < *end);
}

float GetProgress(DateTime time, std::optional<DateTime> start, std::optional<DateTime> end)
{
    // An empty period never reaches the division below: time is either at its end or before its
    // start.
    if (!start || !end || *start > *end || time >= *end)
        return 1;
    if (time < *start)
        return 0;
    return float((time - *start).TotalMilliseconds()) / float((*end - *start).TotalMilliseconds());
}

std::optional<TimeSpan> GetDuration(std::optional<DateTime> start, std::optional<DateTime> end)
{
    if (!start || !end)
        return std::nullopt;
    return std::max(*end - *start, TimeSpan());
}

}
