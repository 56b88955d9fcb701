#pragma once

#include "Lark/Account/Screens/PasswordOverlay.h"
#include "Lark/Account/Screens/SignIn/MainViewController.h"

namespace Lark::Account {

// Leads somebody who came through another service, and has no password, to the page that mails a link for one.
class FBForgotPasswordOverlay final : public PasswordOverlay {
public:
    static void Open(MainViewController* viewController);

    void OnClick_ResetPassword();

    static MemberTable const& Members();

private:
    Handle<MainViewController> _viewController;
};

}
