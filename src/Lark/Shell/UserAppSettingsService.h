#pragma once

#include <string>

#include "Lark/Base/Services.h"

namespace Lark::Settings {

class AppSettingsService;

}

namespace Lark::Shell {

class CurrentUser;

// Features that are on for some countries only.
class UserAppSettingsService final : public IAppService {
public:
    UserAppSettingsService(CurrentUser const& currentUser, Settings::AppSettingsService const& appSettings)
        : _currentUser(currentUser), _appSettings(appSettings)
    {
    }

    // The setting lists country codes, or says ALL; ADMINISTRATOR lets those in as well. Without a key it is on.
    bool TryIsEnabledForUser(std::string const& key) const;

private:
    CurrentUser const& _currentUser;
    Settings::AppSettingsService const& _appSettings;
};

}
