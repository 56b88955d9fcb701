/*
 * Runs the gates in the order they were added after each refresh of the signed-in user, and raises
 * OnPassed if none of them shows a prompt. A request to sign out sets a flag that holds the gates
 * back.
 */
#include "Lark/Shell/AppFlowController.h"

#include "Core/TaskUtils.h"
#include "Lark/Api/Session.h"
#include "Lark/Shell/CurrentUser.h"

namespace Lark::Shell {

AppFlowController::AppFlowController(Api::ISession& session, CurrentUser& currentUser) : _session(session)
{
    _subscriptions += currentUser.OnRefresh.Add(
        [this](Api::UserObjectPtr const& user) { TaskUtils::Forget(OnCurrentUserRefresh(user)); });
    _subscriptions += session.AddLogOutRequested([this] { return OnLogOutRequested(); });
}

Task<> AppFlowController::OnLogOutRequested()
{
    _state->IsLeaving = _session.Data().IsValid();
    co_return;
}

Task<> AppFlowController::OnCurrentUserRefresh(Api::UserObjectPtr user)
{
    auto const state = _state.Hold();
    co_await TaskUtils::SafeDelay(200);
    // Checked after the delay, during which the user may have signed out or changed.
    if (!user || !state.IsCurrent() || state->IsLeaving || !_session.Data().IsValid())
        co_return;
    for (auto const& gate : _gates) {
        if (gate(user))
            co_return;
    }
    OnPassed(user);
}

}
