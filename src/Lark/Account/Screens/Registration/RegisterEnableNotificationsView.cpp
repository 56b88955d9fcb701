#include "Lark/Account/Screens/Registration/RegisterEnableNotificationsView.h"

#include "Lark/Account/Screens/Registration/NotificationsGraphicAnimation.h"
#include "Lark/Account/Screens/Registration/RegisterSetProfilePictureView.h"
#include "Lark/Notifications/Services/MessagingManager.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using namespace Stage;

void RegisterEnableNotificationsView::Open(MainViewController* parent, bool previous)
{
    SubView::Open(parent, previous);
    DisplayProgress();
    if (!previous)
        _notificationsGraphicAnimation->Play();
}

void RegisterEnableNotificationsView::OnClick_Next()
{
    Services::Need<Notifications::MessagingManager>().TurnOn();
    Parent()->OnClick_Register();
}

void RegisterEnableNotificationsView::OnClick_Skip()
{
    Services::Need<Notifications::MessagingManager>().Decline();
    Parent()->OnClick_Register();
}

void RegisterEnableNotificationsView::OnPrevious(MainViewController* host)
{
    host->SwitchView<RegisterSetProfilePictureView>(/*previous=*/true);
}

MemberTable const& RegisterEnableNotificationsView::Members()
{
    using View = RegisterEnableNotificationsView;
    static auto const table = MemberTable::Of<View, SubView>({
        Field<&View::_notificationsGraphicAnimation>(),
        Handler<&View::OnClick_Next>(),
        Handler<&View::OnClick_Skip>(),
    });
    return table;
}

static ComponentType const Registered =
    ComponentType::Add<RegisterEnableNotificationsView>("RegisterEnableNotificationsView");

}
