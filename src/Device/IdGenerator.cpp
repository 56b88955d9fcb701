#include "Device/IdGenerator.h"

#include <random>

namespace Lark::Device {

// Nothing that lies in the data folder: a backup of it would give the same ids once more.
static int64_t StartAnywhere()
{
    constexpr int64_t room = 1 << 20; // For one start.
    std::random_device random;
    return std::uniform_int_distribution<int64_t>(INT32_MIN + room, -1)(random);
}

int64_t IdGenerator::Next()
{
    static int64_t next = StartAnywhere();
    return next--;
}

}
