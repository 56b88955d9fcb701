/*
 * Builds a notification from typed texts and toggles, and either shows it in a row or sends it
 * through the push handling. Both handlers start from CreateNotification, so they work on the same
 * input. Round keeps its defaults, so the row shows no course and a tap on it loads no game.
 */
#include "Lark/Notifications/Screens/FakeNotificationCreateElement.h"

#include "Device/Notifications.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Notifications/Screens/NotificationElement.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Controls/Control.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Notifications {

InAppNotificationPtr FakeNotificationCreateElement::CreateNotification() const
{
    auto const notification = std::make_shared<InAppNotification>();
    notification->InAppNotificationId = _notificationIdInput->Text();
    // The server's clock, in whole seconds.
    notification->Timestamp = int64_t(ServerTime::Time().UnixSeconds());
    notification->IsNew = true;
    notification->Reaction = _reactionInput->Text();
    notification->Sender = Shell::SignedInUser();
    notification->Body = _bodyInput->Text();
    notification->ShoutOutIcon = _shoutOutIconInput->Text();
    notification->Preview = _previewInput->Text();
    notification->Deeplink = _deeplinkInput->Text();
    // The node's name becomes the target type. If several toggles are on, the last in the list
    // wins: "friends" before "post" gives "post". With none on the type stays empty.
    for (auto const& type : _targetTypes) {
        if (type->IsOn())
            notification->TargetType = type->GetNode()->Name();
    }
    return notification;
}

void FakeNotificationCreateElement::OnClick_Show()
{
    // There is no list to adapt here, but the row calls its callback without testing it, so it
    // gets one that does nothing.
    _row->SetPostData(CreateNotification(), [](bool) {});
}

void FakeNotificationCreateElement::OnClick_Push(bool isTapped)
{
    auto const notification = CreateNotification();
    // A push carries only these three values; the other inputs matter just for OnClick_Show.
    Device::Notifications::Get().OnPushReceived(isTapped,
        {{"notificationType", notification->TargetType}, {"inAppNotificationId", notification->InAppNotificationId},
            {"deeplink", notification->Deeplink}});
}

MemberTable const& FakeNotificationCreateElement::Members()
{
    using Element = FakeNotificationCreateElement;
    static auto const table = MemberTable::Of<Element>({
        Field<&Element::_targetTypes>(),
        Field<&Element::_notificationIdInput>(),
        Field<&Element::_reactionInput>(),
        Field<&Element::_bodyInput>(),
        Field<&Element::_shoutOutIconInput>(),
        Field<&Element::_previewInput>(),
        Field<&Element::_deeplinkInput>(),
        Field<&Element::_row>(),
        Handler<&Element::OnClick_Show>(),
        Handler<&Element::OnClick_Push>(),
    });
    return table;
}

// Registers the component during static initialization.
static Stage::ComponentType const Registered =
    Stage::ComponentType::Add<FakeNotificationCreateElement>("FakeNotificationCreateElement");

}
