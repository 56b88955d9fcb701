#include "Device/Haptics.h"

#include "Core/EnumNames.h"

namespace Lark::Device {

EnumNames const& NamesOf(HapticType)
{
    static EnumNames const names{{"None", HapticType::None}, {"Light", HapticType::Light},
        {"Medium", HapticType::Medium}, {"Heavy", HapticType::Heavy}, {"Rigid", HapticType::Rigid}};
    return names;
}

std::unique_ptr<IHaptic> IHaptic::Create() { return std::make_unique<SimulatedHaptic>(); }

}
