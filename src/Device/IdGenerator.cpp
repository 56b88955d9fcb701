#include "Device/IdGenerator.h"

#include "Device/Preferences.h"

namespace Lark::Device {

int64_t IdGenerator::Next()
{
    constexpr auto Key = "GlobalIdGenerator";
    auto& preferences = Preferences::Get();
    int const id = preferences.GetInt(Key) - 1;
    preferences.SetInt(Key, id);
    preferences.Save();
    return id;
}

}
