#pragma once

#include <cstdint>

namespace Lark::Device::IdGenerator {

// A temporary id for a record created on this device, until the server assigns one: -1, -2, -3 and so on. The last one
// is saved in the preferences, so ids stay unique across restarts and crashes.
int64_t Next();

// The id is taken: damaged preferences have lost the last one.
void Pass(int64_t takenId);

}
