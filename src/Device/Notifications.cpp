/*
 * Simulates notifications for tests and builds the desktop's version on top of that. The desktop
 * keeps its push token and the user's refusal in the preferences, so both survive a restart.
 * Pushes come in through a mailbox whose path follows from the token, wait in _waiting, and leave
 * through Deliver as soon as the device is reachable.
 */
#include "Device/Notifications.h"

#include <utility>

#include "Core/EnumNames.h"
#include "Core/Json.h"
#include "Core/Log.h"
#include "Core/StringExtensions.h"
#include "Device/Preferences.h"

namespace Lark::Device {

namespace {

constexpr char TokenKey[] = "push-token";
constexpr char RefusedKey[] = "notifications-refused";

}

// Only the argument's type matters: it selects this overload.
EnumNames const& NamesOf(NotificationPermission)
{
    using enum NotificationPermission;
    static EnumNames const names{
        {"NotDetermined", NotDetermined}, {"Denied", Denied}, {"Authorized", Authorized}, {"Provisional", Provisional}};
    return names;
}

std::unique_ptr<Notifications> Notifications::Create() { return std::make_unique<LocalNotifications>(); }

Task<NotificationPermission> SimulatedNotifications::RequestPermission(std::set<NotificationOption>)
{
    if (CurrentPermission == NotificationPermission::NotDetermined)
        SetPermission(Answer);
    co_return CurrentPermission;
}

void SimulatedNotifications::RegisterForPush()
{
    IsRegistered = !RegistrationError;
    // The token is passed on even without the permission, whereas PushToken() then returns an
    // empty one.
    OnPushRegistered(IsRegistered ? Token : std::string(), RegistrationError);
}

void SimulatedNotifications::SetPermission(NotificationPermission permission)
{
    CurrentPermission = permission;
    OnPermissionChanged(permission);
}

LocalNotifications::LocalNotifications()
{
    if (Preferences::Get().GetInt(RefusedKey) != 0)
        CurrentPermission = NotificationPermission::Denied;
}

void LocalNotifications::OpenSettings()
{
    // Each call flips the permission: if pushes are allowed now, 1 is stored and it becomes
    // Denied; the next call stores 0 and makes it Authorized.
    bool const isRefused = AreAllowed();
    Preferences::Get().SetInt(RefusedKey, isRefused);
    Preferences::Get().Save();
    SetPermission(isRefused ? NotificationPermission::Denied : NotificationPermission::Authorized);
}

void LocalNotifications::RegisterForPush()
{
    auto& preferences = Preferences::Get();
    Token = preferences.GetString(TokenKey);
    if (Token.empty()) {
        Token = StringExtensions::CreateRandomString();
        preferences.SetString(TokenKey, Token);
        preferences.Save();
    }
    // A repeated registration keeps the open mailbox. It exists before the base class raises
    // OnPushRegistered, so the token is already reachable when listeners learn it.
    if (!_mailbox)
        _mailbox = std::make_unique<Mailbox>(Mailbox::SharedPath(Token), [this](std::string const& text) {
            auto const data = Json::Read<PushData>(text);
            if (data.HasError())
                Log::Warning("A push can't be read");
            else if (AreAllowed())
                _waiting.push_back(data.Value());
            Deliver();
        });
    SimulatedNotifications::RegisterForPush();
}

void LocalNotifications::UnregisterForPush()
{
    // Pushes that still wait are dropped, not delivered later.
    _mailbox.reset();
    _waiting.clear();
    SimulatedNotifications::UnregisterForPush();
}

void LocalNotifications::SetReachable(bool isReachable)
{
    _isReachable = isReachable;
    Deliver();
}

void LocalNotifications::Deliver()
{
    if (!_isReachable)
        return;
    // The list is emptied before the events are raised, so a listener that leads back here neither
    // disturbs the loop nor gets a push twice.
    for (auto const& data : std::exchange(_waiting, {}))
        OnPushReceived(/*wasTapped=*/false, data);
}

}
