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

// What a signed-in user has to pass before going on: a new password, new terms and the like.
class AppFlowController final : public IAppService, public Trackable {
public:
    AppFlowController(Api::ISession& session, CurrentUser& currentUser);

    // Answers whether it has opened. Then the others wait for the next refresh of the user.
    using Gate = std::function<bool(Api::UserObjectPtr const&)>;
    void AddGate(Gate gate) { _gates.push_back(std::move(gate)); }
    Event<Api::UserObjectPtr const&> OnPassed; // No gate has opened.

private:
    struct State {
        bool IsLeaving = false; // The sign-out has begun.
    };

    Task<> OnCurrentUserRefresh(Api::UserObjectPtr user);
    Task<> OnLogOutRequested();

    Api::ISession& _session;
    std::vector<Gate> _gates;
    PerUser<State> _state;
    Subscriptions _subscriptions;
};

}
