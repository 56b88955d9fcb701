#pragma once

#include "Lark/Account/Screens/SignIn/MainViewController.h"

namespace Lark::Account {

class NotificationsGraphicAnimation;

// The last registration step: asks for permission to send notifications. The account is created whatever the answer.
class RegisterEnableNotificationsView final : public MainViewController::SubView {
public:
    void Open(MainViewController* parent, bool previous) override;
    void OnPrevious(MainViewController* host) override;

    void OnClick_Next();
    void OnClick_Skip();

    static MemberTable const& Members();

private:
    Handle<NotificationsGraphicAnimation> _notificationsGraphicAnimation;
};

}
