#pragma once

#include <functional>
#include <memory>
#include <string>

#include "Core/Event.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"

namespace Lark::Analytics {
class CrashReport;
}

namespace Lark::Api {

class ISession;
struct SessionData;

}

namespace Lark::Shell {

class CurrentUser;

}

namespace Lark::Notifications {

struct OneSignalSettings {
    std::string ApplicationId = "lark-local";
    int LogLevel = 3; // 0 none to 6 verbose.
    int AlertLevel = 0;
};

// The client of the push campaign service. This implementation sends nothing, and writes the calls that it gets to the
// developer log. Any call may throw.
class OneSignalClient {
public:
    virtual ~OneSignalClient() = default;

    virtual void Initialize(OneSignalSettings const& settings);
    virtual void Login(std::string const& externalId);
    virtual void Logout();
    virtual void AddEmail(std::string const& address); // Of who is logged in.
    virtual void RemoveEmail(std::string const& address);
};

// Tells that service who is signed in. What fails is tried again with the next refresh of the user.
class OneSignalService final : public IAppService {
public:
    OneSignalService(Api::ISession& session, Shell::CurrentUser& currentUser, Analytics::CrashReport& crashReport,
        OneSignalSettings settings = {}, std::unique_ptr<OneSignalClient> client = std::make_unique<OneSignalClient>());

    void RemoveEmail(std::string const& email); // Before an account is deleted.

private:
    bool TryInitialize();
    void OnAuthenticated(Api::SessionData const& data);
    void OnUserRefreshed(Api::UserObjectPtr const& user);
    void LogOut();
    bool TryToLogin(std::string const& userId);
    void TrySetEmail(std::string const& email);
    bool Try(std::function<void()> const& call) const; // False when it throws, which is reported.

    Api::ISession& _session;
    Shell::CurrentUser& _currentUser;
    Analytics::CrashReport& _crashReport;
    OneSignalSettings _settings;
    std::unique_ptr<OneSignalClient> _client;
    bool _isInitialized = false;
    std::string _lastUserId; // Who is logged in there. Empty for nobody.
    std::string _lastEmail;
    PerUser<> _user{[this] { LogOut(); }};
    Subscriptions _subscriptions;
};

}
