#pragma once

#include <string>
#include <string_view>

#include "Core/Event.h"
#include "Core/Format.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Base/Services.h"

namespace Lark::Settings {
class AppSettingsService;
}

namespace Lark::Shell {

class CurrentUser;

// Keeps the texts current without a release: what the server announces is fetched once, added to the language tables,
// and kept on the device for the next start. Also switches to the language of the user's profile.
class LocalizationService final : public IAppService, public Trackable {
public:
    LocalizationService(
        Settings::AppSettingsService& settings, std::string languageFilePath, CurrentUser* currentUser = nullptr);

    void StartService(); // Once the first screen is open.

    Task<> TryRefresh();
    bool ShouldUpdateLocalization() const;

    static bool ImportLocalization(std::string_view table);

    // "automatic", or nothing, means the language of the device.
    void TryChangeLanguage(std::string_view language);
    static std::string GetLanguageCode(std::string_view language);
    Culture LanguageCulture() const;

    Task<> TryPushDeviceLanguageToCore(); // The server writes to the user in it.

private:
    void ShowLanguage();
    Task<bool> UpdateLocalFile(std::string table, int version);

    Settings::AppSettingsService& _settings;
    std::string _languageFilePath;
    CurrentUser* _currentUser;
    std::string _lastLanguage;
    bool _isRefreshing = false;
    bool _isPushingLanguage = false;
    Subscription _settingsRefreshed;
    Subscription _userRefreshed;
};

}
