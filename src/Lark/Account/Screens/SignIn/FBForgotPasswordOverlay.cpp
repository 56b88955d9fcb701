/*
 * Opens an overlay that leads from the sign-in pages to the password reset. Open creates it and
 * hands it the controller, which OnClick_ResetPassword later uses to switch the page before it
 * closes the overlay.
 */
#include "Lark/Account/Screens/SignIn/FBForgotPasswordOverlay.h"

#include "Lark/Account/Screens/SignIn/ForgotPasswordView.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using namespace Stage;

void FBForgotPasswordOverlay::Open(MainViewController* viewController)
{
    auto const overlay = Shell::AppCanvas::Instance()->OpenResourceToView<FBForgotPasswordOverlay>(
        "UI/Overlays/FBForgotPasswordOverlay");
    overlay->_viewController = viewController;
}

void FBForgotPasswordOverlay::OnClick_ResetPassword()
{
    // Without a controller the click just closes the overlay.
    if (_viewController)
        _viewController->SwitchView<ForgotPasswordView>();
    OnClick_Close();
}

MemberTable const& FBForgotPasswordOverlay::Members()
{
    static auto const table = MemberTable::Of<FBForgotPasswordOverlay, PasswordOverlay>({
        Handler<&FBForgotPasswordOverlay::OnClick_ResetPassword>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<FBForgotPasswordOverlay>("FBForgotPasswordOverlay");

}
