#pragma once

#include <functional>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"

namespace Lark::Api {

class ISession;

}

namespace Lark::Shell {

class CurrentUser;

// Runs the gates that a signed-in user must pass before using the application, such as setting a password or accepting
// new terms.
class AppFlowController final : public IAppService, public Trackable {
public:
    AppFlowController(Api::ISession& session, CurrentUser& currentUser);

    // Returns whether it has shown its prompt. If so, the remaining gates wait for the next refresh of the user.
    using Gate = std::function<bool(Api::UserObjectPtr const&)>;
    void AddGate(Gate gate) { _gates.push_back(std::move(gate)); }
    Event<Api::UserObjectPtr const&> OnPassed; // No gate showed a prompt.
    bool IsLeaving() const { return _state->IsLeaving; } // The user has asked to sign out.

private:
    struct State {
        bool IsLeaving = false;
    };

    Task<> OnCurrentUserRefresh(Api::UserObjectPtr user);
    Task<> OnLogOutRequested();

    Api::ISession& _session;
    std::vector<Gate> _gates;
    PerUser<State> _state;
    Subscriptions _subscriptions;
};

}
