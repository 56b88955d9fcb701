#include "Device/Permissions.h"

namespace Lark::Device {

std::unique_ptr<IDevicePermission> IDevicePermission::Create() { return std::make_unique<SimulatedPermission>(); }

}
