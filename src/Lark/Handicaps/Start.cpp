#include "Lark/Handicaps/Start.h"

#include "Lark/Api/Session.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Controls/Overlays/LoadingIndicator.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Handicaps/Services/GolfboxManager.h"
#include "Lark/Handicaps/Services/ProviderAPI.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/AppManager.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Navigation/DeeplinkManager.h"

namespace Lark::Handicaps {

namespace GameManager = GameSession::GameManager;

namespace {

Task<> LoadLinkedAccounts(int64_t /*userId*/, bool /*fullRefresh*/)
{
    (void)co_await ProviderAPI::SyncLinkedAccounts();
}

void ConnectManager(Shell::Startup& app, WHSService& service)
{
    auto const logger = [&service](char const* event) {
        return [&service, event] { service.Analytics.LogWHSEvent(event, GameManager::CurrentRoundId()); };
    };
    app.Listen(service.Manager.OnLoggedOut, logger("LoggedOutHcpProvider"));
    service.Manager.OnTokenExpiredLogout = logger("TokenExpiredLogout");
    // TODO(Handicaps): OnHcpSyncCompleted is WHSHandicapUpdated::HandleHcpSyncCompletion.
}

void ConnectRounds(WHSRoundController& rounds)
{
    rounds.OnLoadingStateChanged = [](Trackable const* token, bool isLoading) {
        Controls::LoadingIndicator::HandleLoadingStateChange(token, isLoading);
    };
    rounds.OnRequestAutoSyncLimit = GameManager::RegisterAutoSyncLimiter;
    rounds.OnForceIndependentSync = [] { return GameManager::ForceIndependentSync({.IgnoreLocalEvents = true}); };
    // TODO(Handicaps): OnHcpSendingFailed is WHSSendConfirm::HandleHcpSendFail, OnHcpOverlayRequested is HandicapOverlay::Open.
}

}

void Start(Shell::Startup& app)
{
    auto& settings = Services::Need<Settings::AppSettingsService>();
    auto& service = app.Add<WHSService>(settings, Services::Need<Api::ISession>(), Services::Need<Shell::CurrentUser>(),
        Services::Need<Analytics::AnalyticsService>(), WHSProviderConfig::Load(),
        Services::Need<AppConfig>().DebugFlags.WHSService);
    ConnectManager(app, service);
    ConnectRounds(service.Rounds);
    Services::Need<Shell::AppManager>().AddLoader(LoadLinkedAccounts);

    auto& golfbox = app.Add<GolfboxManager>(settings);
    Services::Need<Shell::DeeplinkManager>().AddOpener([&golfbox](std::string const& route, auto const& query) {
        return golfbox.TryOpenAsGolfboxRedirect(route, query);
    });
}

}
