#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Base/Services.h"

namespace Lark::Api {

class ISession;

}

namespace Lark::Shell {

class AppManager;

// Opens links to this application: "corvelapp://profile/42" is the route "/profile/42". One link waits until somebody has
// signed in and the data is there.
class DeeplinkManager final : public IAppService, public Trackable {
public:
    DeeplinkManager(Api::ISession& session, AppManager& appManager);

    void StartService(); // Takes the link that the application was started with.
    void OnDeeplink(std::string link); // Ignored while another one waits.
    void OnPushReceived(bool isLaunch, std::map<std::string, std::string> const& data); // isLaunch: it was tapped.

    // What stands behind the code of a shared link, without a scheme: "profile/42".
    std::function<Task<Result<std::string>>(std::string code)> GetDecodedLink;
    // Short links: answers the link that is meant, or none when the link isn't of this kind. An empty text opens nothing.
    using Resolver = std::function<std::optional<Task<std::string>>(std::string const& link)>;
    void AddResolver(Resolver resolver) { _resolvers.push_back(std::move(resolver)); }
    // Links without a route, for an overlay say. False when it isn't theirs. They are asked in the order in which they
    // were added: the return from a federation's sign-in first.
    using Query = std::map<std::string, std::string>;
    using Opener = std::function<bool(std::string const& route, Query const& query)>;
    void AddOpener(Opener opener) { _openers.push_back(std::move(opener)); }

    Event<std::string const&> OnDeeplinkOpened; // Just before.
    Event<std::string const&> OnInvalidDeeplink;
    Event<std::string const&> OnNotificationOpened; // Its id, to be marked as seen.
    Event<std::string const&> OnPushOpened; // Its type.

private:
    void TryProcessPending();
    Task<> OpenView(std::string link);
    Task<> OnServicesRefreshed();

    Api::ISession& _session;
    AppManager& _appManager;
    std::string _pendingDeeplink;
    std::string _pendingPushId;
    std::vector<Resolver> _resolvers;
    std::vector<Opener> _openers;
    Subscriptions _subscriptions;
};

}
