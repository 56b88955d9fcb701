#include "Device/IdGenerator.h"

#include "Device/Preferences.h"

namespace Lark::Device {

static constexpr char Key[] = "GlobalIdGenerator";

int64_t IdGenerator::Next()
{
    auto& preferences = Preferences::Get();
    int const id = preferences.GetInt(Key) - 1;
    preferences.SetInt(Key, id);
    preferences.Save();
    return id;
}

void IdGenerator::Pass(int64_t takenId)
{
    auto& preferences = Preferences::Get();
    if (takenId < preferences.GetInt(Key))
        preferences.SetInt(Key, int(takenId));
}

}
