/*
 * Hooks the account screens into the running application. Start registers the reset, the identity
 * chooser, two gates of the sign-in flow and the listeners. When the connection reports a refused
 * token, CheckSession decides whether the session needs validating; when the session itself raises
 * OnRefused, TellEnd informs the user.
 */
#include "Lark/Account/Start.h"

#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/AddBirthday.h"
#include "Lark/Account/Screens/FBUpdatePasswordOverlay.h"
#include "Lark/Account/Screens/SignIn/IdentityChooser.h"
#include "Lark/Account/Screens/ToSConsentOverlay.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/LocalIdentityProvider.h"
#include "Lark/Api/Session.h"
#include "Lark/Shell/AppFlowController.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Account {

namespace {

// The server has refused a token. If the session has ended, the sign-in opens, wherever the golfer is. A wrong answer of a
// single call ends nothing.
Task<> CheckSession(std::string authorization)
{
    auto& session = Services::Need<Api::Session>();
    co_await MainLoop::NextFrame(); // Whoever has sent the request may end the session.
    // Only a refusal of the token in use counts. If token A is refused after the session has moved
    // on to B, the session isn't validated.
    if (!session.Data().IsValid() || authorization != "Bearer " + session.Data().AccessToken
        || Services::Need<Shell::AppFlowController>().IsLeaving())
        co_return;
    co_await session.ValidateSession();
}

void TellEnd()
{
    using Texts::ScriptLocalization::Get;
    TaskUtils::Forget(Shell::PopupManager::Ok(Get("Failure_SignedOut_Title"), Get("SessionEnded_Text")));
}

}

void Start(Shell::Startup& app)
{
    app.AddReset(AddBirthday::ResetAll);
    Api::LocalIdentityProvider::SetChooser(ChooseIdentity);
    app.AtEnd([] { Api::LocalIdentityProvider::SetChooser({}); });

    app.Listen(Api::Connection::OnUnauthorized(),
        [checking = std::optional<Task<>>()](std::string const& authorization) mutable {
            // Several requests can be refused at about the same time. While one check runs,
            // further refusals are dropped; a completed check makes room for the next.
            if (!checking || checking->IsCompleted())
                checking = CheckSession(authorization);
        });
    app.Listen(Services::Need<Api::Session>().OnRefused, TellEnd);

    auto& flow = Services::Need<Shell::AppFlowController>();
    flow.AddGate(FBUpdatePasswordOverlay::TryOpen);
    flow.AddGate(ToSConsentOverlay::TryOpen);
    // The birthday is asked for when the flow raises OnPassed, and unlike the gates it returns
    // nothing to the flow.
    app.Listen(flow.OnPassed, [](Api::UserObjectPtr const& user) { AddBirthday::TryOpen(user); });
}

}
