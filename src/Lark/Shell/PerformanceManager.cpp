/*
 * Judges a device by its reported memory: 1023 counts as low, 1024 doesn't.
 */
#include "Lark/Shell/PerformanceManager.h"

#include "Device/SystemInfo.h"

namespace Lark::Shell {

bool PerformanceManager::IsLowMemoryDevice() const { return Device::SystemInfo::Get().MemoryMegabytes() < 1024; }

}
