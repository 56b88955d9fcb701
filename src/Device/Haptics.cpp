#include "Device/Haptics.h"

namespace Lark::Device {

std::unique_ptr<IHaptic> IHaptic::Create() { return std::make_unique<SimulatedHaptic>(); }

}
