/*
 * Describes the notification records as tables that pair each listed field with a name. Every
 * Members function builds its table on the first call and returns the same one from then on.
 */
#include "Lark/Notifications/InAppNotification.h"

#include "Core/MemberTable.h"

namespace Lark::Notifications {

MemberTable const& InAppNotificationRound::Members()
{
    // A local static is initialized once, even if several threads make the first call together.
    static auto const table = MemberTable::Of<InAppNotificationRound>({
        Field<&InAppNotificationRound::Id>("Id"),
        Field<&InAppNotificationRound::Name>("Name"),
        Field<&InAppNotificationRound::CourseId>("CourseId"),
        Field<&InAppNotificationRound::CourseName>("CourseName"),
    });
    return table;
}

MemberTable const& InAppNotification::Members()
{
    // The names are plain strings, so renaming a field in C++ leaves its entry's name as it was
    // until the string is changed too.
    static auto const table = MemberTable::Of<InAppNotification>({
        Field<&InAppNotification::InAppNotificationId>("InAppNotificationId"),
        Field<&InAppNotification::Timestamp>("Timestamp"),
        Field<&InAppNotification::IsNew>("IsNew"),
        Field<&InAppNotification::Reaction>("Reaction"),
        Field<&InAppNotification::Sender>("Sender"),
        Field<&InAppNotification::Round>("Round"),
        Field<&InAppNotification::Body>("Body"),
        Field<&InAppNotification::ShoutOutIcon>("ShoutOutIcon"),
        Field<&InAppNotification::Preview>("Preview"),
        Field<&InAppNotification::Deeplink>("Deeplink"),
        Field<&InAppNotification::TargetType>("TargetType"),
    });
    return table;
}

MemberTable const& InAppNotificationCounts::Members()
{
    // A new field stays out of the table until it is listed here.
    static auto const table = MemberTable::Of<InAppNotificationCounts>({
        Field<&InAppNotificationCounts::Unread>("Unread"),
    });
    return table;
}

}
