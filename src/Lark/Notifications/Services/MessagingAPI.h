#pragma once

#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Base/AnswerGuard.h"
#include "Lark/Base/PerUser.h"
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

    // Those fetched last, newest first. Whoever shows them may take some away.
    List& Notifications() { return _state->Notifications; }
    int& NewNotificationsCount() { return _state->NewNotificationsCount; }

    Event<List const&> OnInAppNotificationReceived; // The list of notifications was replaced or marked as seen.
    Event<InAppNotificationCounts const&> OnInAppNotificationCountsChanged;

    // Within 15 seconds of the last response, returns that one and changes nothing.
    Task<Result<List>> RefreshNotifications(bool forceRefresh);
    Task<Result<InAppNotificationCounts>> RefreshNotificationCounts();
    Task<ErrorPtr> MarkAllAsSeen();
    Task<ErrorPtr> MarkNotificationAsSeen(std::string notificationId);

    Task<ErrorPtr> PostPushToken(PushDeviceToken token);
    Task<ErrorPtr> DeletePushToken(PushDeviceToken token);

    void Clear() { _state.Reset(); } // Silently.

private:
    struct State {
        List Notifications;
        int NewNotificationsCount = 0;
        AnswerGuard Guard; // For what has been seen.
        Storage::Cache<List> Cache{{.ExpirationTime = TimeSpan::FromSeconds(15)}};
    };

    Task<Result<List>> Fetch();

    Api::ISession& _session;
    PerUser<State> _state{[this] { OnInAppNotificationCountsChanged({}); }}; // The bell forgets the user too.
};

}
