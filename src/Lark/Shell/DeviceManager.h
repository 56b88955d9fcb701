#pragma once

#include <map>
#include <string>
#include <vector>

#include "Core/Handle.h"
#include "Core/Task.h"
#include "Device/Haptics.h"
#include "Device/Permissions.h"
#include "Lark/Base/Services.h"

namespace Lark::Shell {

using Device::HapticType;
using Device::Permission;

// Permissions and system settings of the phone, for screens.
class DeviceManager final : public IAppService, public Trackable {
public:
    // Prompts are shown one at a time, one for each permission. True if it was already granted or is granted now.
    Task<std::map<Permission, bool>> RequestPermission(std::vector<Permission> permissions);
    // The same for several permissions, all of which are needed.
    Task<bool> HasPermissions(std::vector<Permission> permissions);

    void SetHaptic(HapticType type);

    // The system's pages about this application, where there are any.
    void OpenNativeSettings();
    void OpenNativeNotificationSettings();

    std::string GetDeviceOSVersionAnalyticsString() const; // "API-33"; empty on anything but Android.
};

}
