#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "Core/Error.h"
#include "Core/Event.h"
#include "Core/Mailbox.h"
#include "Core/Task.h"
#include "Device/Provided.h"

namespace Lark {

class EnumNames; // Core/EnumNames.h

}

namespace Lark::Device {

// A kind of notification that the user can switch off in the system settings.
struct NotificationChannel {
    std::string Id;
    std::string Name;
    std::string Description;
    int Importance = 3; // 0 none to 5 highest; 3 makes a sound.
};

enum class NotificationPermission { NotDetermined = 0, Denied = 1, Authorized = 2, Provisional = 3 };
EnumNames const& NamesOf(NotificationPermission);
enum class NotificationOption { Badge, Sound, Alert };

// The payload of a push, besides its text.
using PushData = std::map<std::string, std::string>;

// System notifications and push messages.
class Notifications : public Provided<Notifications> {
public:
    virtual void CreateChannel(NotificationChannel const& channel) = 0;
    // The number on the application's icon. 0 takes it away.
    virtual void SetBadge(int count) = 0;

    virtual NotificationPermission Permission() const = 0;
    bool AreAllowed() const { return Permission() >= NotificationPermission::Authorized; }
    // Asks the user when that hasn't been done yet.
    virtual Task<NotificationPermission> RequestPermission(std::set<NotificationOption> options) = 0;
    // Opens the system's page on this application's notifications.
    virtual void OpenSettings() = 0;
    Event<NotificationPermission> OnPermissionChanged;

    // The address for pushes to this device. Empty while it isn't registered or lacks the permission.
    virtual std::string PushToken() const = 0;
    virtual void RegisterForPush() = 0; // OnPushRegistered reports the result.
    virtual void UnregisterForPush() = 0;
    Event<std::string const& /*token*/, ErrorPtr const&> OnPushRegistered;
    Event<bool /*wasTapped*/, PushData const&> OnPushReceived; // Also for the tap that started the application.

    static std::unique_ptr<Notifications> Create();
};

class SimulatedNotifications : public Notifications {
public:
    void CreateChannel(NotificationChannel const& channel) override { Channels.push_back(channel); }
    void SetBadge(int count) override { Badge = count; }
    NotificationPermission Permission() const override { return CurrentPermission; }
    Task<NotificationPermission> RequestPermission(std::set<NotificationOption> options) override;
    void OpenSettings() override { ++SettingsOpened; }
    std::string PushToken() const override { return IsRegistered && AreAllowed() ? Token : std::string(); }
    void RegisterForPush() override;
    void UnregisterForPush() override { IsRegistered = false; }

    void SetPermission(NotificationPermission permission); // As the user does in the system settings.

    std::vector<NotificationChannel> Channels;
    int Badge = 0;
    int SettingsOpened = 0;
    NotificationPermission CurrentPermission = NotificationPermission::Authorized;
    // The simulated user's answer to the permission prompt.
    NotificationPermission Answer = NotificationPermission::Authorized;
    bool IsRegistered = false;
    ErrorPtr RegistrationError;
    std::string Token = "simulated-device";
};

// A desktop: the server on the same machine sends its pushes to the running application.
class LocalNotifications final : public SimulatedNotifications {
public:
    LocalNotifications();

    void OpenSettings() override; // A desktop has no such page, so this changes the permission directly.
    void RegisterForPush() override;
    void UnregisterForPush() override;

    void SetReachable(bool isReachable); // Pushes wait while the device has no network.

private:
    void Deliver();

    std::unique_ptr<Mailbox> _mailbox;
    bool _isReachable = true;
    std::vector<PushData> _waiting;
};

}
