#pragma once

#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Base/Services.h"
#include "Lark/Notifications/Model/InAppNotification.h"
#include "Lark/Storage/Cache.h"

namespace Lark::Api {

class ISession;

}

namespace Lark::Notifications {

struct PushDeviceToken;

// The signed-in user's notifications, as the server has them.
class MessagingAPI final : public IAppService, public Trackable {
public:
    using List = std::vector<InAppNotificationPtr>;

    explicit MessagingAPI(Api::ISession& session);

    List Notifications; // Those fetched last, newest first. Who shows them may take some away.
    int NewNotificationsCount = 0;

    Event<List const&> OnInAppNotificationReceived; // Notifications is another list now, or was seen.
    Event<InAppNotificationCounts const&> OnInAppNotificationCountsChanged;

    // Answers within 15 seconds come from the last one, which changes nothing here.
    Task<Result<List>> RefreshNotifications(bool forceRefresh);
    Task<Result<InAppNotificationCounts>> RefreshNotificationCounts();
    Task<ErrorPtr> MarkAllAsSeen();
    Task<ErrorPtr> MarkNotificationAsSeen(std::string notificationId);

    Task<ErrorPtr> PostPushToken(PushDeviceToken token);
    Task<ErrorPtr> DeletePushToken(PushDeviceToken token);

    void Clear(); // Silently.

private:
    std::string Path(std::string const& rest) const;
    bool IsSignedIn(int64_t userId) const;
    Task<Result<List>> Fetch();

    Api::ISession& _session;
    Storage::Cache<List> _cache{{.ExpirationTime = TimeSpan::FromSeconds(15)}};
    int64_t _owner = 0; // Whose notifications these are.
    Subscription _authenticated;
};

}
