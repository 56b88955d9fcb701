/*
 * Shows the number of new items on a badge and keeps it current for notifications.
 * UIMessagingBadge reads the count whenever it is enabled and subscribes to changes once it
 * starts; both ways end in SetInAppNotificationCount. Disabling resets the badge to 0, so the
 * refresh on enabling is what brings the number back.
 */
#include "Lark/Notifications/Screens/CountBadges.h"

#include <algorithm>

#include "Lark/Notifications/Services/MessagingAPI.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Notifications {

using Stage::ComponentType;

void UINewMessagesBadge::SetInAppNotificationCount(int64_t count)
{
    // 0 gives an empty text, 7 gives "7" and 150 gives "99". A badge may do without the label.
    if (CountText)
        CountText->SetText(count < 1 ? std::string() : std::to_string(std::min<int64_t>(count, 99)));
    Badge->SetActive(count > 0);
}

MemberTable const& UINewMessagesBadge::Members()
{
    static auto const table = MemberTable::Of<UINewMessagesBadge>({
        Field<&UINewMessagesBadge::Badge>(),
        Field<&UINewMessagesBadge::CountText>().Optional(),
    });
    return table;
}

void UIMessagingBadge::OnStart()
{
    // The callback uses this, so the subscription is kept in a member of the badge.
    if (auto const notifications = Services::Get<MessagingAPI>())
        _counts = notifications->OnInAppNotificationCountsChanged.Add(
            [this](InAppNotificationCounts const& counts) { SetInAppNotificationCount(counts.Unread); });
}

void UIMessagingBadge::Refresh()
{
    auto const notifications = Services::Get<MessagingAPI>();
    SetInAppNotificationCount(notifications ? notifications->NewNotificationsCount() : 0);
}

MemberTable const& UIMessagingBadge::Members()
{
    // Adds no fields of its own to those of the base class.
    static auto const table = MemberTable::Of<UIMessagingBadge, UINewMessagesBadge>({});
    return table;
}

static ComponentType const RegisteredNewMessages = ComponentType::Add<UINewMessagesBadge>("UINewMessagesBadge");
static ComponentType const RegisteredMessaging = ComponentType::Add<UIMessagingBadge>("UIMessagingBadge");

}
