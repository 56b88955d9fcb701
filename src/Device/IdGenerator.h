#pragma once

#include <cstdint>

namespace Lark::Device::IdGenerator {

// A temporary id for a record created on this device, until the server assigns one: negative, and usually one less each
// time. The device never gives an id again, neither after a crash nor when its preferences are lost.
int64_t Next();

}
