#include "Lark/Account/Start.h"

#include "Lark/Account/Screens/AddBirthday.h"
#include "Lark/Account/Screens/FBUpdatePasswordOverlay.h"
#include "Lark/Account/Screens/SignIn/IdentityChooser.h"
#include "Lark/Account/Screens/ToSConsentOverlay.h"
#include "Lark/Api/LocalIdentityProvider.h"
#include "Lark/Shell/AppFlowController.h"

namespace Lark::Account {

void Start(Shell::Startup& app)
{
    app.AddReset(AddBirthday::ResetAll);
    Api::LocalIdentityProvider::SetChooser(ChooseIdentity);
    app.AtEnd([] { Api::LocalIdentityProvider::SetChooser({}); });

    auto& flow = Services::Need<Shell::AppFlowController>();
    flow.AddGate(FBUpdatePasswordOverlay::TryOpen);
    flow.AddGate(ToSConsentOverlay::TryOpen);
    app.Listen(flow.OnPassed, [](Api::UserObjectPtr const& user) { AddBirthday::TryOpen(user); });
}

}
