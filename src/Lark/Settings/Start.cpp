/*
 * Builds the settings services at startup, in the order in which they need each other. Remote
 * config takes the online core, the app settings take a store and remote config, and localization
 * takes the app settings. Listeners then pass on the country and language of the user.
 */
#include "Lark/Settings/Start.h"

#include "Lark/Analytics/Analytics.h"
#include "Lark/Analytics/FirebaseService.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Settings/ABTestManager.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Settings/OnlineServices.h"
#include "Lark/Settings/RemoteConfigManager.h"
#include "Lark/Shell/AppFlowController.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/LocalizationService.h"
#include "Lark/Shell/UserAppSettingsService.h"
#include "Lark/Storage/Stores.h"

namespace Lark::Settings {

namespace {

void StartLocalization(Shell::Startup& app, AppSettingsService& settings, Shell::CurrentUser& currentUser)
{
    auto& localization = app.Add<Shell::LocalizationService>(
        settings, Services::Need<AppConfig>().CachingSettings.DataPath("localization.csv"), &currentUser);
    app.Listen(
        currentUser.OnRefresh, [&](Api::UserObjectPtr const& user) { localization.TryChangeLanguage(user->Language); });
    app.Listen(Services::Need<Api::ISession>().OnAuthenticated, [&](Api::SessionData const& session) {
        if (!session.IsValid()) // The next golfer may not speak the language that the last one has chosen.
            localization.TryChangeLanguage("automatic");
    });
    // Automatic comes first, so that the language of a known user replaces it and without a user
    // it remains the last request.
    localization.TryChangeLanguage("automatic");
    if (auto const user = currentUser.User()) // As it was last known.
        localization.TryChangeLanguage(user->Language);
    // Put off until loading is over, while the language is already requested above.
    app.AfterLoading([&] { localization.StartService(); });
}

}

void Start(Shell::Startup& app)
{
    auto& currentUser = Services::Need<Shell::CurrentUser>();

    app.Add<ABTestManager>(
        Services::Need<Analytics::FirebaseService>(), ABTestManager::Values{{"first_scorecard", "green"}});
    // Errors of the core end in this handler, which writes them to the debug log and to analytics.
    auto& online = app.Add<OnlineServices::Core>(TimeSpan::FromSeconds(1), 50, [](ErrorPtr const& error) {
        error->DebugLog("Online services: ");
        Analytics::LogError(error);
    });
    // Remote config is handed a core that is already running.
    online.Run();
    auto& remoteConfig =
        app.Add<RemoteConfigManager>(RemoteConfigManagerAppConfig(), online, Api::APIRequest::GetServer());
    // Remote config is built without a country code; it gets one when a user passes the app flow.
    app.Listen(Services::Need<Shell::AppFlowController>().OnPassed,
        [&](Api::UserObjectPtr const& user) { remoteConfig.SetCountryCode(user->CountryCode); });

    auto const store = Services::Need<Storage::Stores>().Open(Storage::AppDB::AppSettings);
    auto& settings = app.Add<AppSettingsService>(std::make_unique<AppSettingsAPI>(store), remoteConfig);
    app.Add<Shell::UserAppSettingsService>(currentUser, settings);
    StartLocalization(app, settings, currentUser);
}

}
