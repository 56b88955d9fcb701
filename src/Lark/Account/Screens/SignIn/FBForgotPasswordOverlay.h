#pragma once

#include "Lark/Account/Screens/PasswordOverlay.h"
#include "Lark/Account/Screens/SignIn/MainViewController.h"

namespace Lark::Account {

// Sends a user who registered through an external provider, and has no password, to the page that emails a link to set
// one.
class FBForgotPasswordOverlay final : public PasswordOverlay {
public:
    static void Open(MainViewController* viewController);

    void OnClick_ResetPassword();

    static MemberTable const& Members();

private:
    Handle<MainViewController> _viewController;
};

}
