/*
 * Builds the application's services and connects their events, in steps that rest on each other.
 * StartDevice sets up configuration, logs, display and what needs no user. Start adds navigation,
 * the current user and the managers around them, StartPrompts the checks for versions and
 * maintenance, and StartLoading sets the services going. Each step fetches what it needs with
 * Services::Need, so the steps must run in this order, and the session, the APIs and the storage
 * must be registered before Start.
 */
#include "Lark/Shell/Start.h"

#include "Core/IOUtils.h"
#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Device/Links.h"
#include "Lark/Analytics/CrashHandler.h"
#include "Lark/Analytics/CrashReport.h"
#include "Lark/Analytics/DeveloperLog.h"
#include "Lark/Api/AssetAPI.h"
#include "Lark/Api/Session.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Base/TimeService.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Settings/RemoteConfigManager.h"
#include "Lark/Shell/AppBadgeService.h"
#include "Lark/Shell/AppFlowController.h"
#include "Lark/Shell/AppManager.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Lark/Shell/Display/PerformanceManager.h"
#include "Lark/Shell/DynamicAdInputController.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/LocalizationService.h"
#include "Lark/Shell/Navigation/DeeplinkManager.h"
#include "Lark/Shell/Navigation/Overlays.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/AppVersionManager.h"
#include "Lark/Shell/Prompts/MaintenanceService.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/Prompts/UpdateOverlay.h"
#include "Lark/Shell/TriggersAPI.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Storage/Damage.h"
#include "Lark/Storage/Drafts.h"
#include "Lark/Texts/Languages.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Shell {

namespace {

// For what goes wrong with every write: nobody wants to read of it with each tap.
auto TellNowAndThen(char const* popup)
{
    // Each call of TellNowAndThen makes a lambda with its own nextTime, so one popup's pause
    // doesn't hold back another. The first failure is told at once; if that is at an uptime of
    // 100, the next can be told from 700 on.
    return [popup, nextTime = 0.0]() mutable {
        constexpr double pause = 10 * 60;
        // Uptime goes on evenly even if somebody sets the clock of the device.
        double const now = Device::Clock::Get().Uptime();
        if (now < nextTime)
            return;
        nextTime = now + pause;
        TaskUtils::Forget(PopupManager::Show(popup));
    };
}

void WatchStorage(Startup& app, AppConfig const& config)
{
    // Looked at once, at the start, while the listeners below answer to what happens later.
    if (IOUtils::CheckForLowDiskSpace(config.CachingSettings.DataPath()))
        TaskUtils::Forget(PopupManager::Show("DiskSpaceLowError"));
    app.Listen(IOUtils::OnDiskFull(), TellNowAndThen("DiskFullError"));
    app.Listen(Storage::OnRefusal(), TellNowAndThen("StorageRefuses"));
    app.Listen(Storage::OnDamage(), [isTold = false]() mutable {
        // exchange gives the old value, which is false only the first time, so damage is told once
        // however often it is found.
        if (!std::exchange(isTold, true))
            TaskUtils::Forget(PopupManager::Show("StorageDamaged"));
    });
}

}

void StartDevice(Startup& app)
{
    // These keep their state in statics rather than in a service, so app is given a reset for
    // each.
    app.AddReset(PerUserBase::ResetAll);
    app.AddReset(ServerTime::ResetAll);
    app.AddReset(Texts::ScriptLocalization::ResetAll);

    auto& config = app.Add<AppConfig>();
    // Filled in before Apply and before any service below gets the config.
    config.DefaultProfileSettings.DefaultCoverUrls = {
        "defaults/default_cover_1.jpg", "defaults/default_cover_2.jpg", "defaults/default_cover_3.jpg"};
    config.Apply();
    auto const developerLog = config.CachingSettings.DataPath("developer.log");
    Analytics::DeveloperLog::Open(developerLog);
    app.AtEnd(Analytics::DeveloperLog::Close);
    // The crash handler is given the path of the log, which has been opened by then.
    Analytics::CrashHandler::Install(developerLog);
    app.AtEnd(Analytics::CrashHandler::Uninstall);

    // The canvas must exist by now, as its instance is used without a check for null.
    DisplayManager::Init(AppCanvas::Instance()->GetNode());
    // For what is shown before the user is known.
    Texts::Languages::SetCurrent(LocalizationService::GetLanguageCode({}));
    // Comes after the language is set, since a low disk brings up a popup right here.
    WatchStorage(app, config);

    app.Add<TimeService>(config.DebugFlags.TimeService);
    app.Add<DeviceManager>();
    app.Add<PerformanceManager>(config.PerformanceSettings);
    app.Add<FocusManager>();
    app.Listen(Device::Links::Get().OnNotOpened, [](std::string const&) { URL::ShowNotOpened(); });
}

void Start(Startup& app)
{
    auto const& config = Services::Need<AppConfig>();
    auto& session = Services::Need<Api::ISession>();
    auto& crashReport = Services::Need<Analytics::CrashReport>();

    app.AddReset(Router::ResetAll);
    app.AddReset(RouteViewController::ResetAll);
    // Must precede the calls of Router::History() below, which hand the history to services and
    // listeners.
    Router::Init(RouteSet::Load(), &crashReport, config.RoutingConfig.HistoryFileConfig);
    RouteViewController::Init(AppCanvas::Instance(), &Services::Need<PerformanceManager>(), &crashReport);
    // Data that isn't valid means that nobody is signed in any more, so overlays of the last user
    // mustn't stay.
    app.Listen(session.OnAuthenticated, [](Api::SessionData const& data) {
        if (!data.IsValid())
            Overlays::CloseAtSignOut();
    });
    app.Add<DynamicAdInputController>(Router::History(), 50.0f, 0.6f);

    // Added before the flow controller and the manager's loaders, as the former takes a reference
    // to it.
    auto& currentUser =
        app.Add<CurrentUser>(session, Services::Need<Api::UserAPI>(), Services::Need<Storage::AppData>());
    currentUser.OnLoadStateChanged = LoadingIndicator::HandleLoadingStateChange;
    // The home page fetches the user's record. If that has failed, each other screen tries again.
    app.Listen(Router::History().OnHistoryUpdated, [&](HistoryItem const& item, bool) {
        // The lambda holds references to the session and the current user, so both must outlive
        // the listener. Once a record is there, changing the page fetches nothing.
        if (item.Uri != Router::DefaultRoute() && session.Data().IsValid() && !currentUser.User())
            TaskUtils::Forget(currentUser.Refresh());
    });
    app.Add<AppFlowController>(session, currentUser);
    auto& manager = app.Add<AppManager>(config, Services::Need<Storage::AppData>(), session, crashReport);
    app.Add<DeeplinkManager>(session, manager);
    app.Add<AppBadgeService>();

    app.AddReset(Api::AssetAPI::ResetAll);
    app.AddReset(TriggersAPI::ResetAll);
    // Triggers are synced with each load, old drafts removed only with a full refresh. The result
    // of the sync is dropped, so an error returned by it doesn't stop the cleaning up.
    manager.AddLoader([](int64_t, bool fullRefresh) -> Task<> {
        (void)co_await TriggersAPI::Sync();
        if (fullRefresh)
            Storage::Drafts::RemoveOld(); // The answer has told the time.
    });
    // The argument is ignored: typed drafts are saved whichever way the focus changes.
    app.Listen(Services::Need<FocusManager>().OnFocus, [](bool) { Storage::Drafts::SaveTyped(); });
}

void StartPrompts(Startup& app)
{
    app.AddReset(UpdateOverlay::ResetAll);
    auto& remoteConfig = Services::Need<Settings::RemoteConfigManager>();
    // Needs the current user and the router's history, both set up by Start.
    app.Add<AppVersionManager>(Services::Need<AppConfig>(), Services::Need<Settings::AppSettingsService>(),
        remoteConfig, Services::Need<CurrentUser>(), Services::Need<Api::ISession>());
    app.Add<MaintenanceService>(remoteConfig, Services::Need<FocusManager>(), Router::History());
}

void StartLoading(Startup&)
{
    // Comes last, when the loader and the listeners are in place. The manager starts before the
    // deeplinks, which were built with a reference to it.
    Services::Need<AppManager>().StartService();
    Services::Need<DeeplinkManager>().StartService();
}

}
