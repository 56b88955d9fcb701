#pragma once

#include <string>

#include "Core/Event.h"
#include "Lark/Base/Services.h"

namespace Lark {

class AppConfig;

}

namespace Lark::Api {
class ISession;
}

namespace Lark::Settings {
class AppSettingsService;
class RemoteConfigManager;
}

namespace Lark::Shell {

class CurrentUser;

// Asks for an update when this version is too old, and shows what is new in it, once.
class AppVersionManager final : public IAppService {
public:
    AppVersionManager(AppConfig const& config, Settings::AppSettingsService& settings,
        Settings::RemoteConfigManager& remote, CurrentUser& currentUser, Api::ISession& session);

    void VerifyVersion();
    void TryOpenWhatsNew();
    void SkipWhatsNew(); // It counts as seen.

    std::string GetVersionText() const; // "APP VERSION: 5.2.0 BUILD NUMBER: 1234"

private:
    AppConfig const& _config;
    Settings::AppSettingsService& _settings;
    CurrentUser& _currentUser;
    Api::ISession& _session;
    bool _infoAsked = false; // An optional update has been offered.
    Subscriptions _subscriptions;
};

}
