#pragma once

#include <memory>

#include "Device/Provided.h"

namespace Lark {

class EnumNames; // Core/EnumNames.h

}

namespace Lark::Device {

enum class HapticType { None = 0, Light = 1, Medium = 2, Heavy = 3, Rigid = 4 };
EnumNames const& NamesOf(HapticType);

// Short vibrations as touch feedback.
class IHaptic : public Provided<IHaptic> {
public:
    virtual void SetHaptic(HapticType type) = 0;

    static std::unique_ptr<IHaptic> Create();
};

class SimulatedHaptic final : public IHaptic {
public:
    void SetHaptic(HapticType type) override { Last = type, ++Count; }

    HapticType Last = HapticType::None;
    int Count = 0;
};

}
