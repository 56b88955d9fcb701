/*
 * Passes what screens ask of the phone on to the Device layer and keeps no state of its own.
 * HasPermissions awaits RequestPermission and folds its answers into one.
 */
#include "Lark/Shell/DeviceManager.h"

#include <algorithm>
#include <functional>
#include <ranges>

#include "Device/Links.h"
#include "Device/Notifications.h"
#include "Device/SystemInfo.h"

namespace Lark::Shell {

Task<std::map<Permission, bool>> DeviceManager::RequestPermission(std::vector<Permission> permissions)
{
    std::map<Permission, bool> answers;
    for (auto const permission : permissions) {
        // A permission listed twice is asked for once, as the map already holds its answer.
        if (!answers.contains(permission))
            answers[permission] = co_await Device::IDevicePermission::Get().HasPermission(permission);
    }
    co_return answers;
}

Task<bool> DeviceManager::HasPermissions(std::vector<Permission> permissions)
{
    auto const answers = co_await RequestPermission(std::move(permissions));
    // An empty list gives true. A refusal doesn't cut the asking short, as all the answers are in
    // by now.
    co_return std::ranges::all_of(answers | std::views::values, std::identity());
}

void DeviceManager::SetHaptic(HapticType type) { Device::IHaptic::Get().SetHaptic(type); }

void DeviceManager::OpenNativeSettings() { Device::Links::Get().OpenSettings(); }

void DeviceManager::OpenNativeNotificationSettings() { Device::Notifications::Get().OpenSettings(); }

std::string DeviceManager::GetDeviceOSVersionAnalyticsString() const
{
    auto const& system = Device::SystemInfo::Get();
    // A negative level means that there is none to report.
    return system.AndroidSdkLevel() < 0 ? "" : "API-" + std::to_string(system.AndroidSdkLevel());
}

}
