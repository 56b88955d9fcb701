#pragma once

#include <string>

#include "Lark/Base/Services.h"

namespace Lark::Shell {
class CurrentUser;
}

namespace Lark::Settings {

class AppSettingsService;

// Features that are on for some countries only.
class UserAppSettingsService final : public IAppService {
public:
    UserAppSettingsService(Shell::CurrentUser const& currentUser, AppSettingsService const& appSettings)
        : _currentUser(currentUser), _appSettings(appSettings)
    {
    }

    // The setting lists country codes, or says ALL; ADMINISTRATOR lets those in as well. Without a key it is on.
    bool TryIsEnabledForUser(std::string const& key) const;

private:
    Shell::CurrentUser const& _currentUser;
    AppSettingsService const& _appSettings;
};

}
