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

// What screens ask of the phone itself.
class DeviceManager final : public IAppService, public Trackable {
public:
    // One question at a time, and one for each permission. True means held before or granted just now.
    Task<std::map<Permission, bool>> RequestPermission(std::vector<Permission> permissions);
    Task<bool> HasPermissions(std::vector<Permission> permissions); // The same for who needs all of them.

    void SetHaptic(HapticType type);

    // The system's pages about this application, where there are any.
    void OpenNativeSettings();
    void OpenNativeNotificationSettings();

    std::string GetDeviceOSVersionAnalyticsString() const; // "API-33"; empty on anything but Android.
};

}
