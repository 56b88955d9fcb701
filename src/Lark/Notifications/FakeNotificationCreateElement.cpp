/*
 * Feeds a push made from three text fields into the device's notification handling. The member
 * table connects the fields and the handler to their names.
 */
#include "Lark/Notifications/FakeNotificationCreateElement.h"

#include "Device/Notifications.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Notifications {

void FakeNotificationCreateElement::CreateNotification(bool isTapped)
{
    // The texts go in as typed, empty ones included; isTapped is passed through unchanged.
    Device::Notifications::Get().OnPushReceived(isTapped,
        {{"notificationType", _targetTypeInput->Text()}, {"inAppNotificationId", _notificationIdInput->Text()},
            {"deeplink", _deeplinkInput->Text()}});
}

MemberTable const& FakeNotificationCreateElement::Members()
{
    using Element = FakeNotificationCreateElement;
    static auto const table = MemberTable::Of<Element>({
        Field<&Element::_notificationIdInput>("_notificationIdInput"),
        Field<&Element::_targetTypeInput>("_targetTypeInput"),
        Field<&Element::_deeplinkInput>("_deeplinkInput"),
        Handler<&Element::CreateNotification>("CreateNotification"),
    });
    return table;
}

// Initializing this constant registers the component under its name, before anything in this file
// is called.
static Stage::ComponentType const Registered =
    Stage::ComponentType::Add<FakeNotificationCreateElement>("FakeNotificationCreateElement");

}
