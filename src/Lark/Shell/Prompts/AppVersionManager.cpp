/*
 * Compares the running version with a minimum and a recommended one from the settings, and offers
 * the page about its news until it counts as seen. VerifyVersion follows changes of the remote
 * configuration. TryOpenWhatsNew follows both the user's refresh and the authentication, because
 * it needs a valid session and a loaded user, whichever comes last. The seen version is kept in
 * the device's preferences.
 */
#include "Lark/Shell/Prompts/AppVersionManager.h"

#include "Core/Format.h"
#include "Core/Log.h"
#include "Core/SemVer.h"
#include "Device/Preferences.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Shell/Prompts/UpdateOverlay.h"

namespace Lark::Shell {

using Shell::UpdateOverlay;

namespace {

constexpr char SeenVersionKey[] = "WhatsNew_VersionNumber";

void SaveSeenVersion(std::string const& version)
{
    Device::Preferences::Get().SetString(SeenVersionKey, version);
    Device::Preferences::Get().Save();
}

}

AppVersionManager::AppVersionManager(AppConfig const& config, Settings::AppSettingsService& settings,
    Settings::RemoteConfigManager& remote, CurrentUser& currentUser, Api::ISession& session)
    : _config(config), _settings(settings), _currentUser(currentUser), _session(session)
{
    // With the debug flag each start forgets the seen version, before an event can ask for it.
    if (_config.WhatsNew.IsDebug)
        Device::Preferences::Get().DeleteKey(SeenVersionKey);
    _subscriptions += remote.OnConfigChanged.Add([this] { VerifyVersion(); });
    _subscriptions += currentUser.OnRefresh.Add([this](Api::UserObjectPtr const&) { TryOpenWhatsNew(); });
    _subscriptions += session.OnAuthenticated.Add([this](Api::SessionData const&) { TryOpenWhatsNew(); });
}

void AppVersionManager::VerifyVersion()
{
    SemVer const version(_config.Version);
    if (version.IsZero()) {
        Log::Error("AppVersionManager::VerifyVersion: App version couldn't be parsed");
        return;
    }
    SemVer const supported(_settings.GetString("AppVersionMinSupported-android"));
    // This comes before the check of _infoAsked, so a version below the minimum is stopped at
    // every change of configuration. A minimum that reads as zero is ignored.
    if (!supported.IsZero() && version < supported) {
        UpdateOverlay::Open(true);
        return;
    }
    if (_infoAsked)
        return;
    SemVer const recommended(_settings.GetString("AppVersionRecommended-android"));
    if (recommended.IsZero()) {
        Log::Warning("AppVersionManager::VerifyVersion: Recommended version not set");
    } else if (version < recommended) {
        _infoAsked = true;
        UpdateOverlay::Open(false);
    }
}

void AppVersionManager::TryOpenWhatsNew()
{
    // The stored version is compared for equality, so going back to an older version makes its
    // page unseen again.
    if (!_session.Data().IsValid() || !_currentUser.User()
        || Device::Preferences::Get().GetString(SeenVersionKey) == _config.Version)
        return;
    // A version marked here stays seen even if the page is enabled later. Otherwise it is saved
    // only once the router has accepted the page, so that a refused one is offered again.
    if (_session.Data().IsNewUser || !_config.WhatsNew.IsEnabled)
        SaveSeenVersion(_config.Version);
    else
        ActionQueue::EnqueueForHome(ActionQueue::WhatsNew, [version = _config.Version] {
            // The page says when it closes.
            if (Router::Next("/whatsnew"))
                SaveSeenVersion(version);
            else
                ActionQueue::ActionFinished(ActionQueue::WhatsNew);
        });
}

void AppVersionManager::SkipWhatsNew() { SaveSeenVersion(_config.Version); }

std::string AppVersionManager::GetVersionText() const
{
    return Format::Text("APP VERSION: {0} BUILD NUMBER: {1}", _config.Version, _config.BuildNumber);
}

}
