#include "Lark/Notifications/Services/PushService.h"

#include "Core/EnumNames.h"
#include "Core/Log.h"
#include "Core/MemberTable.h"
#include "Core/Text.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Notifications {

using Device::Notifications;

namespace {

constexpr char Provider[] = "FCM";

}

bool PushDeviceToken::IsValid() const { return !Text::IsBlank(Provider) && !Text::IsBlank(Token); }

MemberTable const& PushDeviceToken::Members()
{
    static auto const table = MemberTable::Of<PushDeviceToken>({
        Property<&PushDeviceToken::IsValid>(),
        Field<&PushDeviceToken::Provider>(),
        Field<&PushDeviceToken::Token>(),
    });
    return table;
}

PushService::PushService(
    NotificationSettings settings, RegisteredForNotificationsEvent onRegisterForPush, PushReceivedEvent onPushReceived)
    : _settings(std::move(settings)),
      _onRegisterForPush(std::move(onRegisterForPush)),
      _onPushReceived(std::move(onPushReceived))
{
}

Task<> PushService::RegisterForNotifications()
{
    TryInitialize();
    // A refusal doesn't end it: the user may change it in the system settings later.
    (void)co_await Notifications::Get().RequestPermission(_settings.AuthOptions);
    auto const token = Notifications::Get().PushToken();
    if (Text::IsBlank(token)) {
        Notifications::Get().RegisterForPush();
        co_return;
    }
    Token = {Provider, token};
    _onRegisterForPush(Token, nullptr);
}

void PushService::TryInitialize()
{
    if (std::exchange(_isInitialized, true))
        return;
    auto& device = Notifications::Get();
    _subscriptions += device.OnPushRegistered.Add([this](std::string const& token, ErrorPtr const& error) {
        Token = {Provider, token};
        _onRegisterForPush(Token, error);
    });
    _subscriptions += device.OnPermissionChanged.Add([](Device::NotificationPermission permission) {
        Log::Info("The permission for notifications is now " + EnumText(permission));
    });
    _subscriptions += device.OnPushReceived.Add(_onPushReceived);
    for (auto channel : _settings.Channels) {
        channel.Name = Texts::ScriptLocalization::Get(channel.Name);
        channel.Description = Texts::ScriptLocalization::Get(channel.Description);
        device.CreateChannel(channel);
    }
}

}
