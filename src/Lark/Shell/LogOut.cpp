/*
 * Ends the session through ISession, or leads straight to the sign-in when there is no valid
 * session to end.
 */
#include "Lark/Shell/LogOut.h"

#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Session.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"

namespace Lark::Shell {

Task<> LogOut()
{
    auto& session = Services::Need<Api::ISession>();
    if (!session.Data().IsValid()) {
        Router::History().Clear(/*keepLatest=*/false);
        Router::Next("/main");
        co_return;
    }
    LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    auto const error = co_await session.LogOut();
    if (!error)
        co_return;
    // A failure is logged and reported to the analytics; no message is shown from here.
    error->DebugLog("LogOut: ");
    Analytics::LogError(error);
}

}
