#include "Device/IdGenerator.h"

#include <random>

#include "Core/CollectionExtensions.h"
#include "Device/Preferences.h"

namespace Lark::Device {

static constexpr char Key[] = "GlobalIdGenerator";

// So far from the device's former ids that it won't meet them: the server still knows what each of them became.
static int StartElsewhere()
{
    return std::uniform_int_distribution(-(1 << 30), -1)(CollectionExtensions::RandomNumbers());
}

int64_t IdGenerator::Next()
{
    auto& preferences = Preferences::Get();
    // Preferences that were damaged or removed have lost the last id.
    preferences.SetInt(Key, preferences.HasKey(Key) ? preferences.GetInt(Key) - 1 : StartElsewhere());
    // After a kill, what a full disk hasn't taken would be given once more.
    if (!preferences.Save())
        preferences.SetInt(Key, StartElsewhere());
    return preferences.GetInt(Key);
}

}
