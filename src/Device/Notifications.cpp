#include "Device/Notifications.h"

namespace Lark::Device {

std::unique_ptr<Notifications> Notifications::Create() { return std::make_unique<SimulatedNotifications>(); }

}
