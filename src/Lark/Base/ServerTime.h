#pragma once

#include <cstdint>
#include <optional>

#include "Core/DateTime.h"

// The server's time, regardless of the device's clock.
namespace Lark::ServerTime {

// The device's time until a server has sent its own.
DateTime Time();
bool IsKnown();
int ThisYear(); // On the golfer's calendar.

// Unix seconds. Never moves the time back; none changes nothing.
void DetermineTime(std::optional<int64_t> timestamp);

void Clear();
void ResetAll(); // Called at start-up, before the first screen.

}
