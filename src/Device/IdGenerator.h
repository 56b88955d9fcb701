#pragma once

#include <cstdint>

namespace Lark::Device::IdGenerator {

// An id for what is made on this device, until the server gives it its own: -1, -2, -3 and so on. The preferences
// remember the last one, so none comes twice, whatever happens to the program.
int64_t Next();

}
