#include "Lark/Notifications/Start.h"

#include "Core/TaskUtils.h"
#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Analytics/CrashReport.h"
#include "Lark/Api/Session.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Notifications/Model/InAppNotification.h"
#include "Lark/Notifications/Screens/NotificationsReminderOverlay.h"
#include "Lark/Notifications/Services/MessagingManager.h"
#include "Lark/Notifications/Services/OneSignalService.h"
#include "Lark/Shell/AppBadgeService.h"
#include "Lark/Shell/AppFlowController.h"
#include "Lark/Shell/AppManager.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/Navigation/DeeplinkManager.h"

namespace Lark::Notifications {

namespace {

Task<> LoadCounts(int64_t /*userId*/, bool /*fullRefresh*/)
{
    (void)co_await Services::Need<MessagingAPI>().RefreshNotificationCounts();
}

void CountOnAppIcon(Shell::Startup& app, MessagingAPI& notifications, Shell::FocusManager& focus)
{
    auto& badge = Services::Need<Shell::AppBadgeService>();
    badge.AddCount([&] { return notifications.NewNotificationsCount(); });
    app.Listen(notifications.OnInAppNotificationReceived, [&](auto const&) { badge.Refresh(); });
    app.Listen(notifications.OnInAppNotificationCountsChanged, [&](auto const&) {
        if (focus.HasFocus()) // Else the push itself says what the icon shows.
            badge.Refresh();
    });
}

void OpenPushes(Shell::Startup& app, MessagingManager& messaging)
{
    auto& links = Services::Need<Shell::DeeplinkManager>();
    app.Listen(messaging.OnPushReceived,
        [&](bool isLaunch, Device::PushData const& data) { links.OnPushReceived(isLaunch, data); });
    app.Listen(links.OnNotificationOpened,
        [&](std::string const& id) { TaskUtils::Forget(messaging.API.MarkNotificationAsSeen(id)); });
}

// Pages of the game that is open list its players.
void FollowCancellations(Shell::Startup& app, MessagingManager& messaging)
{
    app.Listen(messaging.OnPushReceived, [](bool, Device::PushData const& data) {
        auto const type = data.find("notificationType");
        if (type == data.end() || type->second != InAppNotificationTargetType::Cancellation)
            return;
        if (GameSession::GameManager::Current()->Id() > 0)
            TaskUtils::Forget(GameSession::GameManager::ForceRefreshCurrentGame({.KeepsLimiters = true}));
        auto& events = Services::Need<GameSession::GameService>().RvBService;
        if (events.CurrentSuperGameEvent()->Id() > 0)
            TaskUtils::Forget(events.Refresh(/*forceSync=*/false));
    });
}

}

void Start(Shell::Startup& app)
{
    auto& session = Services::Need<Api::ISession>();
    auto& focus = Services::Need<Shell::FocusManager>();

    auto& notifications = app.Add<MessagingAPI>(session);
    auto& messaging =
        app.Add<MessagingManager>(session, notifications, Services::Need<Analytics::AnalyticsService>(), focus);
    app.AfterFrames(2, [&] {
        app.Add<OneSignalService>(
            session, Services::Need<Shell::CurrentUser>(), Services::Need<Analytics::CrashReport>());
    });

    Services::Need<Shell::AppManager>().AddLoader(LoadCounts);
    Services::Need<Shell::AppFlowController>().AddGate(
        [](Api::UserObjectPtr const& user) { return NotificationsReminderOverlay::TryOpen(user->UserId); });
    CountOnAppIcon(app, notifications, focus);
    OpenPushes(app, messaging);
    FollowCancellations(app, messaging);
}

}
