#pragma once

#include <cstdint>

namespace Lark::Device::IdGenerator {

// A temporary id for a record created on this device, until the server assigns one: negative, of 32 bits, and one less
// each time. Each start of Lark begins at a random one. So neither a crash nor a restored backup makes it give ids again,
// nor does another phone with the same data.
int64_t Next();

}
