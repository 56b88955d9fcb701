/*
 * Describes the notification records as tables made from member pointers alone, without separate
 * name strings. Each table is built on the first call to its Members function and shared by later
 * calls.
 */
#include "Lark/Notifications/Model/InAppNotification.h"

#include "Core/MemberTable.h"

namespace Lark::Notifications {

MemberTable const& InAppNotificationRound::Members()
{
    // IsValid isn't listed, as it is worked out from Id.
    static auto const table = MemberTable::Of<InAppNotificationRound>({
        Field<&InAppNotificationRound::Id>(),
        Field<&InAppNotificationRound::Name>(),
        Field<&InAppNotificationRound::CourseId>(),
        Field<&InAppNotificationRound::CourseName>(),
    });
    return table;
}

MemberTable const& InAppNotification::Members()
{
    // Round is a record with its own table above. HasContent has no entry because it follows from
    // Body and Timestamp.
    static auto const table = MemberTable::Of<InAppNotification>({
        Field<&InAppNotification::InAppNotificationId>(),
        Field<&InAppNotification::Timestamp>(),
        Field<&InAppNotification::IsNew>(),
        Field<&InAppNotification::Reaction>(),
        Field<&InAppNotification::Sender>(),
        Field<&InAppNotification::Round>(),
        Field<&InAppNotification::Body>(),
        Field<&InAppNotification::ShoutOutIcon>(),
        Field<&InAppNotification::Preview>(),
        Field<&InAppNotification::Deeplink>(),
        Field<&InAppNotification::TargetType>(),
    });
    return table;
}

MemberTable const& InAppNotificationCounts::Members()
{
    // The table is returned by reference, which stays valid because the static outlives the call.
    static auto const table = MemberTable::Of<InAppNotificationCounts>({
        Field<&InAppNotificationCounts::Unread>(),
    });
    return table;
}

}
