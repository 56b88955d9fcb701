#include "Device/ScreenArea.h"

namespace Lark::Device {

std::unique_ptr<ScreenArea> ScreenArea::Create() { return std::make_unique<SimulatedScreenArea>(); }

}
