#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "Core/Error.h"
#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Record.h"
#include "Core/Task.h"
#include "Device/Notifications.h"

namespace Lark::Notifications {

struct NotificationSettings {
    std::set<Device::NotificationOption> AuthOptions = {
        Device::NotificationOption::Badge, Device::NotificationOption::Sound, Device::NotificationOption::Alert};
    std::vector<Device::NotificationChannel> Channels = {{.Id = "General",
        .Name = "NotificationChannel_General",
        .Description = "NotificationChannel_GeneralText"}}; // Their texts are terms.
};

// Where the server sends pushes for this device.
struct PushDeviceToken {
    std::string Provider;
    std::string Token;

    bool IsValid() const;

    static MemberTable const& Members();
};

// The device's side of push notifications. Registering prompts the user, so it only starts on request.
class PushService final : public Trackable {
public:
    using RegisteredForNotificationsEvent = std::function<void(PushDeviceToken const&, ErrorPtr const&)>;
    using PushReceivedEvent = std::function<void(bool isLaunch, Device::PushData const& userInfo)>;
    PushService(NotificationSettings settings, RegisteredForNotificationsEvent onRegisterForPush,
        PushReceivedEvent onPushReceived);

    Task<> RegisterForNotifications(); // The outcome comes by onRegisterForPush.
    void UnregisterForNotifications() { Device::Notifications::Get().UnregisterForPush(); }
    bool IsRegisteredForNotifications() const { return !Device::Notifications::Get().PushToken().empty(); }

    PushDeviceToken Token; // The latest token, kept after unregistering.

private:
    void TryInitialize();

    NotificationSettings _settings;
    RegisteredForNotificationsEvent _onRegisterForPush;
    PushReceivedEvent _onPushReceived;
    bool _isInitialized = false;
    Subscriptions _subscriptions;
};

}
