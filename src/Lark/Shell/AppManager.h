#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"

namespace Lark {

class AppConfig;

}

namespace Lark::Analytics {
class CrashReport;
}

namespace Lark::Api {

class ISession;

}

namespace Lark::Storage {

class AppData;

}

namespace Lark::Shell {
// Loads what the home page and the prompts need of the signed-in user, and empties the application's data and the cache
// folder when the user goes. Each feature adds its loader when it starts, and keeps what it loads in a PerUser.
class AppManager final : public IAppService, public Trackable {
public:
    AppManager(AppConfig const& config, Storage::AppData& appData, Api::ISession& session,
        Analytics::CrashReport& crashReport);
    ~AppManager() override;

    // Starts loading. All loaders run concurrently. A refresh of the home page calls them too, as a partial refresh.
    using Loader = std::function<Task<>(int64_t userId, bool fullRefresh)>;
    void AddLoader(Loader loader) { _loaders.push_back(std::move(loader)); }

    // Once all parts have been added.
    void StartService();
    void RefreshServices(int64_t userId, bool force, bool fullRefresh);

    bool IsAppReady() const { return _state->IsAppReady; }
    Event<> OnServicesRefreshed;
    Event<> OnRefreshEnded; // After a failed one too.

private:
    struct State {
        bool IsAppReady = false;
        bool IsRefreshing = false;
    };

    Task<> Refresh(int64_t userId, bool fullRefresh);
    void ClearServices();

    AppConfig const& _config;
    Storage::AppData& _appData;
    Api::ISession& _session;
    Analytics::CrashReport& _crashReport;
    std::vector<Loader> _loaders;
    PerUser<State> _state{[this] { ClearServices(); }};
    Subscriptions _subscriptions;
};

}
