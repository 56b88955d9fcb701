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

// Opens links to this application: "corvelapp://profile/42" is the route "/profile/42". One link is held back until a
// user has signed in and their data is loaded.
class DeeplinkManager final : public IAppService, public Trackable {
public:
    DeeplinkManager(Api::ISession& session, AppManager& appManager);

    void StartService(); // Takes the link that the application was started with.
    void OnDeeplink(std::string link); // Ignored while another one waits.
    void OnPushReceived(bool isLaunch, std::map<std::string, std::string> const& data); // isLaunch: it was tapped.

    // What stands behind the code of a shared link, without a scheme: "profile/42".
    std::function<Task<Result<std::string>>(std::string code)> GetDecodedLink;
    // Resolves short links: returns the target link, or nothing if the link isn't of its kind. An empty string opens
    // nothing.
    using Resolver = std::function<std::optional<Task<std::string>>(std::string const& link)>;
    void AddResolver(Resolver resolver) { _resolvers.push_back(std::move(resolver)); }
    // Handles links that have no route, for example by opening an overlay. Returns false for links that aren't its own.
    // Openers are tried in the order in which they were added, starting with the return from a federation's sign-in.
    using Query = std::map<std::string, std::string>;
    using Opener = std::function<bool(std::string const& route, Query const& query)>;
    void AddOpener(Opener opener) { _openers.push_back(std::move(opener)); }

    Event<std::string const&> OnDeeplinkOpened; // Raised just before the link is opened.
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
