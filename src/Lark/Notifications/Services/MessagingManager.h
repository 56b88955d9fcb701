#pragma once

#include "Core/Error.h"
#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Notifications/Services/MessagingAPI.h"
#include "Lark/Notifications/Services/PushService.h"

namespace Lark::Analytics {
class AnalyticsService;
}

namespace Lark::Shell {

class FocusManager;

}

namespace Lark::Notifications {

// Registers the signed-in user's push token with the server, and reports incoming pushes.
class MessagingManager final : public IAppService, public Trackable {
public:
    MessagingManager(Api::ISession& session, MessagingAPI& api, Analytics::AnalyticsService& analytics,
        Shell::FocusManager& focus, NotificationSettings settings = {});

    // Once for each sign-in; the user is asked where needed. Without a session the device only gets ready.
    void TryRegisterPushToken();
    // The golfer wants notifications. If the system no longer asks them, they are led to its settings.
    void TurnOn();
    // A newcomer wants none. Then nothing else asks before a later sign-in.
    void Decline();

    Event<bool /*isLaunch*/, Device::PushData const&> OnPushReceived; // isLaunch: it was tapped.

    MessagingAPI& API;
    Notifications::PushService PushService;

private:
    struct State {
        bool IsTokenSent = false; // The server has the token, or must not get it any more.
    };

    void TryRegister(); // Unless the golfer wants none.
    void Forget(); // The golfer has gone.
    void OnRegisterForPush(PushDeviceToken const& token, ErrorPtr const& error);
    void OnServicePushReceived(bool isLaunch, Device::PushData const& userInfo);
    Task<> PostPushToken(PushDeviceToken token);
    Task<> OnFocus(bool hasFocus);
    Task<> OnLogOutRequested();

    Api::ISession& _session;
    Analytics::AnalyticsService& _analytics;
    PerUser<State> _state{[this] { Forget(); }};
    Subscriptions _subscriptions;
};

}
