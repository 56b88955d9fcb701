/*
 * Keeps a badge's number in step with the service's list of active users, by the change event
 * while enabled and by Refresh on demand.
 */
#include "Device/Notifications.h"
#include "Lark/Base/Services.h"
#include "Lark/Notifications/Screens/CountBadges.h"
#include "Lark/Social/Services/ActivityService.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;

// Counts the friends who are playing or have just finished.
class UIFriendsOnCourseBadge final : public Notifications::UINewMessagesBadge {
public:
    static MemberTable const& Members();

    void Refresh() override
    {
        // Get rather than Need, as the badge can do without the service; no service or no list
        // counts as 0.
        auto const service = Services::Get<ActivityService>();
        auto const activities = service ? service->GetActiveUsers() : nullptr;
        SetInAppNotificationCount(activities ? std::ssize(*activities) : 0);
    }

private:
    void OnEnable() override
    {
        if (auto const service = Services::Get<ActivityService>())
            _activityChanged = service->OnRoundActivityChanged.Add(
                [this](auto const& activities) { SetInAppNotificationCount(std::ssize(activities)); });
        // The event only tells of later changes, so the present count is fetched once here.
        Refresh();
    }

    void OnDisable() override
    {
        // Ended here so that a disabled badge isn't updated; OnEnable subscribes anew.
        _activityChanged.End();
        UINewMessagesBadge::OnDisable();
    }

    Subscription _activityChanged;
};

MemberTable const& UIFriendsOnCourseBadge::Members()
{
    static auto const table = MemberTable::Of<UIFriendsOnCourseBadge, UINewMessagesBadge>({});
    return table;
}

static auto const Registered = ComponentType::Add<UIFriendsOnCourseBadge>("UIFriendsOnCourseBadge");

}
