#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Device/Provided.h"

namespace Lark::Device {

// A kind of notification that the user can switch off in the system settings.
struct NotificationChannel {
    std::string Id;
    std::string Name;
    std::string Description;
    int Importance = 3; // 0 none to 5 highest; 3 makes a sound.
};

// What the system shows for this application while others are open.
class Notifications : public Provided<Notifications> {
public:
    virtual void CreateChannel(NotificationChannel const& channel) = 0;
    // The number on the application's icon. 0 takes it away.
    virtual void SetBadge(int count) = 0;
    // Opens the system's page on this application's notifications.
    virtual void OpenSettings() = 0;
    virtual bool AreAllowed() const = 0;

    static std::unique_ptr<Notifications> Create();
};

class SimulatedNotifications final : public Notifications {
public:
    void CreateChannel(NotificationChannel const& channel) override { Channels.push_back(channel); }
    void SetBadge(int count) override { Badge = count; }
    void OpenSettings() override { ++SettingsOpened; }
    bool AreAllowed() const override { return IsAllowed; }

    std::vector<NotificationChannel> Channels;
    int Badge = 0;
    int SettingsOpened = 0;
    bool IsAllowed = true;
};

}
