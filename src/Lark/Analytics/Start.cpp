/*
 * Builds the analytics services and connects the app's events to them. StartCrashReports has to
 * run first, because Start looks up the FirebaseService and, at each user refresh, the CrashReport
 * that it adds. Start hands Adjust to Mixpanel, puts Mixpanel and Firebase behind one
 * AnalyticsService, and then lets navigation, user and link events report to it.
 */
#include "Lark/Analytics/Start.h"

#include "Core/TaskUtils.h"
#include "Lark/Analytics/AdjustManager.h"
#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Analytics/CrashReport.h"
#include "Lark/Analytics/FirebaseAnalyticsService.h"
#include "Lark/Analytics/FirebaseService.h"
#include "Lark/Analytics/MixpanelAnalyticsService.h"
#include "Lark/Analytics/Services/ConsentService.h"
#include "Lark/Api/AppleService.h"
#include "Lark/Api/Session.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Maps/Services/LocationService.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/Navigation/DeeplinkManager.h"
#include "Lark/Shell/Navigation/Router.h"

namespace Lark::Analytics {

namespace {

// An attribution link stands for another link.
std::optional<Task<std::string>> ResolveAttribution(AdjustManager& adjust, std::string const& link)
{
    // No value says that the link isn't Adjust's, as opposed to a task whose text is still to
    // come.
    if (!adjust.IsAdjustDeeplink(link))
        return std::nullopt;
    // Turns the callback of ResolveDeeplink into a task. The callback holds its own copy of the
    // source, as the local one is gone once this function returns.
    TaskSource<std::string> const resolved;
    TaskUtils::Forget(adjust.ResolveDeeplink(link, [resolved, prefix = adjust.ShortLinkPrefix()](std::string meant) {
        if (meant.starts_with(prefix))
            meant.erase(0, prefix.size());
        resolved.SetValue(meant.starts_with('/') ? "corvelapp:/" + meant : meant);
    }));
    return resolved.GetTask();
}

void FollowLinks(Shell::Startup& app, AdjustManager& adjust, AnalyticsService& analytics)
{
    auto& links = Services::Need<Shell::DeeplinkManager>();
    // The captures here and below refer to the services themselves, not to this function's
    // parameters, so they stay valid after it returns for as long as the services exist.
    links.AddResolver([&](std::string const& link) { return ResolveAttribution(adjust, link); });
    // A deferred link was followed before the app was installed. Here it only goes back to Adjust
    // for attribution.
    app.Listen(adjust.OnDeferredDeeplinkReceived, [&](std::string const& link) { adjust.ReattributeDeeplink(link); });
    app.Listen(links.OnDeeplinkOpened,
        [&](std::string const& link) { analytics.Log("DeeplinkOpened", {{"deeplink", link}}); });
    app.Listen(links.OnInvalidDeeplink, [&](std::string const& link) {
        analytics.LogError(Error::DeeplinkInvalid()->SetSource(link)->SetMessage("Failed to create URI"));
    });
    app.Listen(links.OnPushOpened,
        [&](std::string const& type) { analytics.Log("PushNotificationOpened", {{"notificationType", type}}); });
}

}

void StartCrashReports(Shell::Startup& app)
{
    auto& firebase = app.Add<FirebaseService>();
    app.Add<CrashReport>(Services::Need<Api::ISession>(), firebase, Services::Need<AppConfig>().BuildNumber);
}

void Start(Shell::Startup& app)
{
    auto const& config = Services::Need<AppConfig>();
    auto& currentUser = Services::Need<Shell::CurrentUser>();

    auto& adjust = app.Add<AdjustManager>();
    auto const mixpanel = std::make_shared<MixpanelAnalyticsService>(adjust,
        Services::Need<Shell::DeviceManager>().GetDeviceOSVersionAnalyticsString(), config,
        Services::Need<Api::UserAPI>());
    // The location service is looked up at each call instead of being captured, so the answer is
    // false until it exists and right afterwards.
    mixpanel->HasLocation = [] {
        auto const location = Services::Get<Maps::LocationService>(); // It starts later.
        return location && location->HasLocation();
    };
    auto const firebase =
        std::make_shared<FirebaseAnalyticsService>(Services::Need<FirebaseService>(), config.DebugFlags.Analytics);
    auto& analytics = app.Add<AnalyticsService>(
        Services::Need<Api::ISession>(), std::vector<std::shared_ptr<IAnalyticsService>>{mixpanel, firebase});
    // Views are named by the route's template instead of the concrete URI, so different URIs of
    // one route share a name.
    app.Listen(Shell::Router::History().OnHistoryUpdated,
        [&](auto const& item, bool) { analytics.OpenView(Shell::Router::GetRouteInfo(item.Uri).Template); });
    app.Register<FirebaseAnalyticsService>(firebase);

    auto& consent = app.Add<ConsentService>(Services::Need<Api::AppleService>(), adjust);
    app.AfterFrames(30, [&] { consent.StartAttributionServices(); }); // The first frames have enough to do.

    app.Listen(currentUser.OnRefresh, [&](Api::UserObjectPtr const& user) {
        analytics.SetCurrentUser(*user);
        Services::Need<CrashReport>().SetCountry(user->Country);
        // Sending the consent waits for the advertising identifier, so the handler starts it and
        // doesn't hold up the refresh.
        TaskUtils::Forget(consent.SetUserDMAConsent(user->CountryId));
    });
    app.Listen(currentUser.OnSaveFailed, [&](ErrorPtr const& error) { analytics.LogError(error); });
    FollowLinks(app, adjust, analytics);
}

}
