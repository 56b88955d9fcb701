#pragma once

#include <string>
#include <vector>

#include "Core/Event.h"
#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Analytics/FirebaseService.h"
#include "Lark/Base/Services.h"

namespace Lark::Analytics {

// The analytics back-end that logs only two events. Events are queued until it is ready.
class FirebaseAnalyticsService final : public IAnalyticsService, public IAppService {
public:
    explicit FirebaseAnalyticsService(FirebaseService& firebase, bool debugLogs = false);

    void LogHome() { Send("Home"); } // The home page opens.
    void LogGameStart() { Send("GameStart"); } // The first score of a game is being sent.

    void Initialize() override;
    void SetUser(Api::UserObject const&) override {}
    void OnLoggedIn(int64_t) override {}
    void OnLoggedOut() override {}
    void SendPushToken(std::string const&, std::string const&, bool) override {}
    void SetUserProp(std::string const&, std::string const&) override {}
    void RegisterSuperProp(std::string const&, std::string const&) override {}
    void LogEvent(std::string const&, Properties const&) override {}

private:
    void Send(std::string event);

    FirebaseService& _firebase;
    bool _debugLogs;
    std::vector<std::string> _eventQueue;
    Subscription _initialized;
};

}
