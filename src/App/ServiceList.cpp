// The one list of everything that lives as long as the application. A feature joins with a line below what it needs of
// the others, which goes into its constructor.
#include "App/ServiceList.h"

#include "App/Bootloader.h"
#include "Core/IOUtils.h"
#include "Core/Log.h"
#include "Core/TaskUtils.h"
#include "Core/TypeName.h"
#include "Device/Clock.h"
#include "Device/Preferences.h"
#include "Lark/Account/Screens/AddBirthday.h"
#include "Lark/Account/Screens/FBUpdatePasswordOverlay.h"
#include "Lark/Account/Screens/SignIn/IdentityChooser.h"
#include "Lark/Account/Screens/ToSConsentOverlay.h"
#include "Lark/Ads/Services/WebStoreService.h"
#include "Lark/Analytics/AdjustManager.h"
#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Analytics/CrashHandler.h"
#include "Lark/Analytics/CrashReport.h"
#include "Lark/Analytics/DeveloperLog.h"
#include "Lark/Analytics/FirebaseAnalyticsService.h"
#include "Lark/Analytics/FirebaseService.h"
#include "Lark/Analytics/MixpanelAnalyticsService.h"
#include "Lark/Analytics/Services/ConsentService.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/AppleService.h"
#include "Lark/Api/GoogleService.h"
#include "Lark/Api/ReportingAPI.h"
#include "Lark/Api/Session.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Base/TimeService.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/Controls/Overlays/LoadingIndicator.h"
#include "Lark/Courses/Services/CountryAPI.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Developers/Screens/CheatMenu.h"
#include "Lark/Developers/Screens/DeveloperFrameManager.h"
#include "Lark/Media/Screens/MediaService.h"
#include "Lark/Media/Services/MediaStoreService.h"
#include "Lark/Media/Services/SharingService.h"
#include "Lark/Notifications/Screens/NotificationsReminderOverlay.h"
#include "Lark/Notifications/Services/MessagingManager.h"
#include "Lark/Notifications/Services/OneSignalService.h"
#include "Lark/ServerEvents/EventService.h"
#include "Lark/Settings/ABTestManager.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Settings/LocalizationService.h"
#include "Lark/Settings/OnlineServices.h"
#include "Lark/Settings/RemoteConfigManager.h"
#include "Lark/Settings/UserAppSettingsService.h"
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
#include "Lark/Shell/Navigation/DeeplinkManager.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/AppVersionManager.h"
#include "Lark/Shell/Prompts/MaintenanceService.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/RequestSetup.h"
#include "Lark/Shell/TriggersAPI.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Social/Services/SuggestionAPI.h"
#include "Lark/Storage/AppDBBLOBStore.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Texts/Languages.h"
#include "Stage/ComponentExtensions.h"

#include <chrono>
#include <set>

namespace Lark::App {

using namespace Analytics;
using namespace Api;
using namespace Courses;
using namespace Developers;
using namespace Settings;
using namespace Shell;
using namespace Storage;
using namespace Texts;

namespace {

// Tells what takes long.
class Stopwatch {
public:
    void Lap(std::string const& name)
    {
        auto const now = std::chrono::steady_clock::now();
        auto const milliseconds = std::chrono::duration<double, std::milli>(now - _lap).count();
        if (milliseconds >= 1)
            _laps += Format::Text("  {0} {1:F0} ms", name, milliseconds);
        _lap = now;
    }
    ~Stopwatch()
    {
        auto const total = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - _start).count();
        Log::Info(Format::Text("The services have started in {0:F0} ms{1}", total, _laps));
    }

private:
    std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
    std::chrono::steady_clock::time_point _lap = _start;
    std::string _laps;
};

Stopwatch* Watch = nullptr;

template<typename Key, typename T>
T& Register(std::shared_ptr<T> service)
{
    Services::Instance()->Register<Key, T>(service);
    Watch->Lap(TypeName<T>());
    return *service;
}
template<typename T, typename Key = T, typename... Args>
T& Add(Args&&... arguments)
{
    return Register<Key>(std::make_shared<T>(std::forward<Args>(arguments)...));
}

Task<Result<std::string>> GetSharedLink(std::string code)
{
    auto const shared = co_await Media::SharingService::GetDecodedLink(code);
    if (shared.HasError())
        co_return shared.Error();
    co_return shared.Value().Deeplink;
}

// Links that tell where they were followed stand for others.
std::optional<Task<std::string>> ResolveAttribution(AdjustManager& adjust, std::string const& link)
{
    if (!adjust.IsAdjustDeeplink(link))
        return std::nullopt;
    TaskSource<std::string> const resolved;
    TaskUtils::Forget(adjust.ResolveDeeplink(link, [resolved, prefix = adjust.ShortLinkPrefix()](std::string meant) {
        if (meant.starts_with(prefix))
            meant.erase(0, prefix.size());
        resolved.SetValue(meant.starts_with('/') ? "corvelapp:/" + meant : meant);
    }));
    return resolved.GetTask();
}

Task<> LoadSuggestions(Social::SuggestionAPI& suggestions, int64_t userId)
{
    auto const users = suggestions.GetUserSuggestions(userId);
    auto const members = suggestions.GetClubSuggestions(userId);
    (void)co_await users;
    (void)co_await members;
}

// The number on the application's icon.
void CountNews(Bootloader& boot, AppBadgeService& badge, FocusManager& focus,
    Notifications::MessagingAPI& notifications, Chat::ConversationManager& conversations)
{
    badge.AddCount([&] { return notifications.NewNotificationsCount(); });
    badge.AddCount([&] { return int(conversations.TotalUnreadCount()); });
    boot.KeepListener(conversations.OnConversationsUpdated.Add([&](auto const&) { badge.Refresh(); }));
    boot.KeepListener(notifications.OnInAppNotificationReceived.Add([&](auto const&) { badge.Refresh(); }));
    boot.KeepListener(notifications.OnInAppNotificationCountsChanged.Add([&](auto const&) {
        if (focus.HasFocus()) // Else the push itself says what the icon shows.
            badge.Refresh();
    }));
}

void FollowLinks(Bootloader& boot, DeeplinkManager& links, AdjustManager& adjust, AnalyticsService& analytics,
    Notifications::MessagingManager& messaging)
{
    links.GetDecodedLink = GetSharedLink;
    links.AddResolver([&](std::string const& link) { return ResolveAttribution(adjust, link); });
    boot.KeepListener(
        adjust.OnDeferredDeeplinkReceived.Add([&](std::string const& link) { adjust.ReattributeDeeplink(link); }));
    boot.KeepListener(links.OnDeeplinkOpened.Add(
        [&](std::string const& link) { analytics.Log("DeeplinkOpened", {{"deeplink", link}}); }));
    boot.KeepListener(links.OnInvalidDeeplink.Add([&](std::string const& link) {
        analytics.LogError(Error::DeeplinkInvalid()->SetSource(link)->SetMessage("Failed to create URI"));
    }));
    boot.KeepListener(links.OnPushOpened.Add(
        [&](std::string const& type) { analytics.Log("PushNotificationOpened", {{"notificationType", type}}); }));
    boot.KeepListener(messaging.OnPushReceived.Add(
        [&](bool isLaunch, Device::PushData const& data) { links.OnPushReceived(isLaunch, data); }));
    boot.KeepListener(links.OnNotificationOpened.Add(
        [&](std::string const& id) { TaskUtils::Forget(messaging.API.MarkNotificationAsSeen(id)); }));
}

// What is loaded for the signed-in user.
void LoadForUser(AppManager& manager, Social::SuggestionAPI& suggestions)
{
    manager.AddLoader([](int64_t, bool) -> Task<> { (void)co_await TriggersAPI::Sync(); });
    manager.AddLoader(
        [](int64_t userId, bool) -> Task<> { (void)co_await Social::CommunityAPI::UserCommunityByID(userId); });
    manager.AddLoader([](int64_t, bool fullRefresh) -> Task<> {
        if (fullRefresh)
            (void)co_await UserCoursesAPI::FetchCurrentUserCourseInfos();
    });
    manager.AddLoader([](int64_t, bool) -> Task<> {
        (void)co_await Services::Get<Notifications::MessagingAPI>()->RefreshNotificationCounts();
    });
    manager.AddLoader([&suggestions](int64_t userId, bool fullRefresh) {
        return fullRefresh ? LoadSuggestions(suggestions, userId) : Task<>::Completed();
    });
}

}

void StartServices(Bootloader& boot)
{
    Stopwatch watch;
    Watch = &watch;

    // ---- The core

    auto const& config = Add<AppConfig>();
    config.Apply();
    auto const developerLog = config.CachingSettings.DataPath("developer.log");
    DeveloperLog::Open(developerLog);
    CrashHandler::Install(developerLog);
    auto const canvas = AppCanvas::Instance();
    DisplayManager::Init(canvas->GetNode());
    watch.Lap("configuration and display");
    Languages::SetCurrent(LocalizationService::GetLanguageCode({})); // For what is told before the user is known.
    if (IOUtils::CheckForLowDiskSpace(config.CachingSettings.DataPath()))
        TaskUtils::Forget(PopupManager::Show("DiskSpaceLowError"));
    // Every write fails then, and nobody wants to read of it with each tap.
    boot.KeepListener(IOUtils::OnDiskFull().Add([nextTime = 0.0]() mutable {
        constexpr double pause = 10 * 60;
        double const now = Device::Clock::Get().Uptime();
        if (now < nextTime)
            return;
        nextTime = now + pause;
        TaskUtils::Forget(PopupManager::Show("DiskFullError"));
    }));
    Add<TimeService>(config.DebugFlags.TimeService);
    auto& device = Add<DeviceManager>();
    auto& performance = Add<PerformanceManager>(config.PerformanceSettings);
    auto const database = std::make_shared<AppDB>(config.CachingSettings.DBFile(AppDB::FinishWrites));
    Register<AppDB>(database);
    auto const store = [&database](AppDB::DBKeyType table, std::optional<TimeSpan> expiry = {}) {
        return std::make_shared<KeyValueStore>(std::make_unique<AppDBBLOBStore>(database, table), expiry);
    };
    auto& appData = Add<AppData>(store(AppDB::AppData));
    // The codes of joined games, by the id of the game. One store for all who need them.
    auto const joinCodes = store(AppDB::UserRights, TimeSpan::FromDays(7));
    auto& session = Add<Session, ISession>(appData);
    SetUpRequests(config, config.DebugFlags.DefaultAPILoggingLevel);
    auto& focus = Add<FocusManager>();
    Add<Media::MediaStoreService>(
        config.CachingSettings.CachePath(), performance.IsLowMemoryDevice(), &focus, config.DebugFlags.MediaCache);
    Add<Media::MediaService>();
    auto& firebase = Add<FirebaseService>();
    Add<ABTestManager>(firebase, ABTestManager::Values{{"first_scorecard", "green"}});
    auto& crashReport = Add<CrashReport>(session, firebase, config.BuildNumber);
    Router::Init(RouteSet::Load(), &crashReport, config.RoutingConfig.HistoryFileConfig);
    RouteViewController::Init(canvas, &performance, &crashReport);
    watch.Lap("routes");

    // ---- Features

    Add<ReportingAPI>(store(AppDB::Reports), session);
    auto& users = Add<UserAPI>(session, store(AppDB::Users, TimeSpan::FromMinutes(5)));
    Add<CountryAPI>(appData, TimeSpan::FromMilliseconds(500));
    auto& courses = Add<CourseAPI>(config, 15, 10000, TimeSpan::FromMinutes(5), TimeSpan::FromSeconds(30));
    boot.AfterLoading([&] { courses.StartService(); });
    auto& adjust = Add<AdjustManager>();
    // The service that knows where the user is sets its HasLocation.
    auto const mixpanel = std::make_shared<MixpanelAnalyticsService>(adjust, device, config, users);
    auto const firebaseAnalytics = std::make_shared<FirebaseAnalyticsService>(firebase, config.DebugFlags.Analytics);
    auto& analytics = Add<AnalyticsService>(
        session, Router::History(), std::vector<std::shared_ptr<IAnalyticsService>>{mixpanel, firebaseAnalytics});
    Register<FirebaseAnalyticsService>(firebaseAnalytics);
    auto& online = Add<OnlineServices::Core>(TimeSpan::FromSeconds(1), 50, [&analytics](ErrorPtr const& error) {
        error->DebugLog("Online services: ");
        analytics.LogError(error);
    });
    online.Run();
    auto& remoteConfig = Add<RemoteConfigManager>(RemoteConfigManagerAppConfig(), online, APIRequest::GetServer());
    auto& suggestions = Add<Social::SuggestionAPI>(session, remoteConfig, users, appData);
    CheatMenu::AddElement("STARS MVP", "Clear stars suggestions ignore list", "Clear", [] {
        if (auto const suggestions = Services::Get<Social::SuggestionAPI>())
            suggestions->ClearHiddenStarSuggestionIDs();
    });
    Add<Shell::DynamicAdInputController>(Router::History(), 50.0f, 0.6f);
    auto& appSettings =
        Add<AppSettingsService>(std::make_unique<AppSettingsAPI>(store(AppDB::AppSettings)), remoteConfig);
    Register<IGoogleService>(GoogleServiceFactory::Create()).Init(config.GoogleServiceSettings.WebClientId);
    auto& apple = Add<AppleService>();
    LocalIdentityProvider::SetChooser(Account::ChooseIdentity);
    auto& consent = Add<ConsentService>(apple, adjust);
    // Not among the first frames, which have enough to do.
    Stage::ComponentExtensions::RunActionAfterFrames(&boot, 30, [&] { consent.StartAttributionServices(); });
    auto& currentUser = Add<CurrentUser>(session, users);
    currentUser.OnLoadStateChanged = Controls::LoadingIndicator::HandleLoadingStateChange;
    boot.KeepListener(currentUser.OnRefresh.Add([&](UserObjectPtr const& user) {
        CheatMenu::ForcePrivileges(*user);
        analytics.SetCurrentUser(*user);
        crashReport.SetCountry(user->Country);
        TaskUtils::Forget(consent.SetUserDMAConsent(user->CountryId));
    }));
    boot.KeepListener(currentUser.OnSaveFailed.Add([&](ErrorPtr const& error) { analytics.LogError(error); }));
    Add<UserAppSettingsService>(currentUser, appSettings);
    auto& webStore = Add<Ads::WebStoreService>(config.LinkSettings, std::set<std::string>{"fi", "es", "sv"});
    boot.KeepListener(webStore.OnOffersOpened.Add(
        [&](std::string const& source) { analytics.Log("VisitOffers", {{"source", source}}); }));
    Add<AppVersionManager>(config, appSettings, remoteConfig, currentUser, session);
    auto& events = Add<ServerEvents::EventService>(session, focus, config.DebugFlags.EventService);
    auto& conversations = Add<Chat::ConversationManager>(
        session, config, events, std::make_unique<Chat::ConversationAPI>(session, 25, joinCodes), analytics, focus);
    auto& localization =
        Add<LocalizationService>(appSettings, config.CachingSettings.DataPath("localization.csv"), &currentUser);
    boot.KeepListener(
        currentUser.OnRefresh.Add([&](UserObjectPtr const& user) { localization.TryChangeLanguage(user->Language); }));
    localization.TryChangeLanguage("automatic");
    if (auto const user = currentUser.User()) // As it was last known.
        localization.TryChangeLanguage(user->Language);
    watch.Lap("texts");
    boot.AfterLoading([&] { localization.StartService(); });
    Add<MaintenanceService>(remoteConfig, focus, Router::History());
    auto& flow = Add<AppFlowController>(session, currentUser);
    flow.AddGate(Account::FBUpdatePasswordOverlay::TryOpen);
    flow.AddGate(Account::ToSConsentOverlay::TryOpen);
    flow.AddGate(
        [](UserObjectPtr const& user) { return Notifications::NotificationsReminderOverlay::TryOpen(user->UserId); });
    boot.KeepListener(flow.OnPassed.Add([&](UserObjectPtr const& user) {
        Account::AddBirthday::TryOpen(user);
        remoteConfig.SetCountryCode(user->CountryCode);
    }));
    auto& manager = Add<AppManager>(config, appData, session, crashReport);
    auto& links = Add<DeeplinkManager>(session, manager);
    Stage::ComponentExtensions::RunActionAfterFrames(&boot, 2, [&] {
        using Notifications::OneSignalService;
        Services::Instance()->Register<OneSignalService, OneSignalService>(
            std::make_shared<OneSignalService>(session, currentUser, crashReport));
    });
    auto& notifications = Add<Notifications::MessagingAPI>(session);
    auto& messaging = Add<Notifications::MessagingManager>(session, notifications, analytics, focus);
    CountNews(boot, Add<AppBadgeService>(), focus, notifications, conversations);
    Add<DeveloperFrameManager>(config, session, remoteConfig, Router::History());
    CheatMenu::LoadOverrides();

    FollowLinks(boot, links, adjust, analytics, messaging);
    LoadForUser(manager, suggestions);
    manager.StartService();
    links.StartService();
    Watch = nullptr;
}

}
