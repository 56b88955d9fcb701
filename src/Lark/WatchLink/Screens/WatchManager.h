#pragma once

#include <string>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Base/Services.h"
#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Analytics {

class AnalyticsService;

}

namespace Lark::Api {

class ISession;
struct SessionData;

}

namespace Lark::Device {

class IWatchService;

}

namespace Lark::WatchLink {

// The phone's side of the link to a watch. It tells the watch who is signed in and when the round has changed, and
// moves score entry on when a score was entered on the watch.
class WatchManager final : public IAppService, public Trackable {
public:
    WatchManager(Analytics::AnalyticsService& analytics, Device::IWatchService& watchService, Api::ISession& session,
        std::string mixpanelToken);

private:
    void SendSession(Api::SessionData const& data);
    void OnGameSyncedToServer(
        Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group);

    void OnWatchEvent(std::string const& eventName, std::string const& eventPayload);
    void OnWatchAnalytics(std::string const& eventPayload);
    void OnWatchSessionActivated(std::string const& eventPayload);
    Task<> OnWatchGameChanged(std::string eventPayload);
    bool HasPlayedCurrentHole() const;

    Analytics::AnalyticsService& _analytics;
    Device::IWatchService& _watchService;
    Api::ISession& _session;
    std::string _mixpanelToken;
    int _unhandledWatchGameChangedCount = 0; // While a report of the watch is applied, nothing is reported back.
    Subscriptions _subscriptions;
};

}
