#include "Lark/Notifications/Services/MessagingManager.h"

#include "Core/TaskUtils.h"
#include "Device/Preferences.h"
#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Api/Session.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/FocusManager.h"

namespace Lark::Notifications {

using Device::Preferences;

namespace {

constexpr char DeclinedKey[] = "Notifications_Declined";

}

MessagingManager::MessagingManager(Api::ISession& session, MessagingAPI& api, Analytics::AnalyticsService& analytics,
    Shell::FocusManager& focus, NotificationSettings settings)
    : API(api),
      PushService(
          std::move(settings),
          [this](PushDeviceToken const& token, ErrorPtr const& error) { OnRegisterForPush(token, error); },
          [this](bool isLaunch, Device::PushData const& userInfo) { OnServicePushReceived(isLaunch, userInfo); }),
      _session(session),
      _analytics(analytics)
{
    _subscriptions += session.OnAuthenticated.Add([this](Api::SessionData const&) { TryRegister(); });
    _subscriptions += session.AddLogOutRequested([this] { return OnLogOutRequested(); });
    _subscriptions += focus.OnFocus.Add([this](bool hasFocus) { TaskUtils::Forget(OnFocus(hasFocus)); });
    TryRegister();
}

void MessagingManager::TryRegister()
{
    if (_session.Data().IsValid() && !Preferences::Get().HasKey(DeclinedKey))
        TryRegisterPushToken();
}

void MessagingManager::Forget()
{
    PushService.UnregisterForNotifications(); // A session that has run out can't tell the server to stop.
    Preferences::Get().DeleteKey(DeclinedKey);
}

void MessagingManager::TurnOn()
{
    Preferences::Get().DeleteKey(DeclinedKey);
    TryRegisterPushToken();
    if (Device::Notifications::Get().Permission() == Device::NotificationPermission::Denied)
        Services::Need<Shell::DeviceManager>().OpenNativeNotificationSettings();
}

void MessagingManager::Decline() { Preferences::Get().SetInt(DeclinedKey, 1); }

void MessagingManager::TryRegisterPushToken()
{
    if (_state->IsTokenSent)
        return;
    _analytics.Log("TryRegisterForNotifications");
    TaskUtils::Forget(PushService.RegisterForNotifications());
}

void MessagingManager::OnRegisterForPush(PushDeviceToken const& token, ErrorPtr const& error)
{
    if (error || !token.IsValid()) {
        auto const reason = error ? error : Error::InvalidParameters();
        reason->DebugLog("No pushes: ");
        _analytics.Log("TryRegisterForNotificationsFailed", {{"error", reason->ToString()}});
        return;
    }
    TaskUtils::Forget(PostPushToken(token));
}

Task<> MessagingManager::PostPushToken(PushDeviceToken token)
{
    auto const state = _state.Hold();
    if (!_session.Data().IsValid() || state->IsTokenSent)
        co_return;
    auto const error = co_await API.PostPushToken(token);
    if (!state.IsCurrent())
        co_return;
    if (error) { // Tried again when the application comes back to the front.
        error->DebugLog("The server doesn't know where to send pushes: ");
        _analytics.Log("DeviceTokenSendFailed", {{"error", error->ToString()}});
        co_return;
    }
    state->IsTokenSent = true;
    _analytics.RegisterPushToken(token.Provider, token.Token, PushService.IsRegisteredForNotifications());
    _analytics.Log("MessagingDeviceTokenSent", {{"provider", token.Provider}});
}

Task<> MessagingManager::OnFocus(bool hasFocus)
{
    if (!hasFocus || !_session.Data().IsValid())
        co_return;
    (void)co_await API.RefreshNotifications(/*forceRefresh=*/false);
    if (PushService.Token.IsValid())
        TaskUtils::Forget(PostPushToken(PushService.Token));
}

void MessagingManager::OnServicePushReceived(bool isLaunch, Device::PushData const& userInfo)
{
    Analytics::AnalyticsService::Properties properties = {{"isLaunch", isLaunch ? "True" : "False"}};
    for (auto const& [key, value] : userInfo)
        properties.emplace_back(key, value);
    _analytics.Log("OnPushReceived", properties);
    OnPushReceived(isLaunch, userInfo);
    TaskUtils::Forget(API.RefreshNotificationCounts());
}

Task<> MessagingManager::OnLogOutRequested()
{
    _state->IsTokenSent = _session.Data().IsValid(); // Until the session has ended nobody sends the token again.
    PushService.UnregisterForNotifications();
    auto const deleting = API.DeletePushToken(PushService.Token);
    API.Clear();
    (void)co_await deleting;
}

}
