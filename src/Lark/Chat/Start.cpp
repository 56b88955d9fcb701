/*
 * Wires chat into the app when it starts: creates the conversation manager and the notifier built
 * on it, then connects their events to the banner and to the app's badge. The services fetched
 * here have to be registered before this runs.
 */
#include "Lark/Chat/Start.h"

#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Chat/Screens/EventNotificationUIElement.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/Chat/Services/EventNotifierService.h"
#include "Lark/ServerEvents/EventService.h"
#include "Lark/Shell/AppBadgeService.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Storage/Stores.h"

namespace Lark::Chat {

void Start(Shell::Startup& app)
{
    constexpr int PageSize = 25;
    auto& session = Services::Need<Api::ISession>();
    auto& conversations =
        app.Add<ConversationManager>(session, Services::Need<AppConfig>(), Services::Need<ServerEvents::EventService>(),
            std::make_unique<ConversationAPI>(session, PageSize, Services::Need<Storage::Stores>().JoinCodes()),
            Services::Need<Analytics::AnalyticsService>(), Services::Need<Shell::FocusManager>());

    auto& notifier =
        app.Add<EventNotifierService>(session, Services::Need<ServerEvents::EventService>(), conversations);
    app.Listen(notifier.OnNewEventNotification, EventNotificationUIElement::Show);

    auto& badge = Services::Need<Shell::AppBadgeService>();
    // The captured name is itself a reference to the manager, so the callback does not depend on
    // this function's stack.
    badge.AddCount([&] { return int(conversations.TotalUnreadCount()); });
    // The badge reads the count through the callback above, so the event's own argument is not
    // needed.
    app.Listen(conversations.OnConversationsUpdated, [&](auto const&) { badge.Refresh(); });
}

}
