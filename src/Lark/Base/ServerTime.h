#pragma once

#include <cstdint>
#include <optional>

#include "Core/DateTime.h"

// The time as the server has it, whatever the device's clock is set to.
namespace Lark::ServerTime {

// The device's own time until a server has told its own.
DateTime Time();

// Unix seconds. Never moves the time back; none changes nothing.
void DetermineTime(std::optional<int64_t> timestamp);

void Clear();
void ResetAll(); // Before the first screen.

}
