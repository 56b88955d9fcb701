/*
 * Builds the handicap services at startup and connects them to the rest of the app. The services
 * know neither the current game nor the screens; the functions here are handed to them as
 * callbacks for that. It also adds a loader for the linked accounts, two deeplink openers and two
 * entries in the developers' menu. Several callbacks keep references to the service or the Golfbox
 * manager, so both must outlive them.
 */
#include "Lark/Handicaps/Start.h"

#include "Core/TaskUtils.h"
#include "Lark/Handicaps/Screens/Goal/WHSHandicapUpdated.h"
#include "Lark/Handicaps/Screens/Own/HandicapButton.h"
#include "Lark/Handicaps/Screens/Own/HandicapOverlay.h"
#include "Lark/Handicaps/Screens/Rounds/WHSSendConfirm.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Developers/Screens/CheatMenu.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/AppConfig.h"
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

// The result is dropped, so a failed sync of the accounts is not reported to the loader's caller.
Task<> LoadLinkedAccounts(int64_t /*userId*/, bool /*fullRefresh*/)
{
    (void)co_await ProviderAPI::SyncLinkedAccounts();
}

Task<bool> EditAndSend(Game::GameEventPtr game, std::function<void()> edit)
{
    // The pointers are compared, so another object for the same game counts as a game that was
    // left, and the edit is not made.
    if (game != GameManager::Current())
        co_return false;
    // Registered before the edit and held until the coroutine ends, so it spans both the edit and
    // the forced sync.
    auto const limiter = GameManager::RegisterAutoSyncLimiter();
    edit();
    // What can't be sent stays on the device, and goes later.
    (void)co_await GameManager::ForceIndependentSync({.IgnoreLocalEvents = true});
    co_return true;
}

Task<Game::GameEventPtr> RefreshRound(int64_t roundId)
{
    (void)co_await GameManager::ForceRefreshCurrentGame();
    // Another round may have been opened during the wait, so the id is compared only now. A failed
    // refresh is not noticed here: the caller then gets the game as it stands.
    co_return GameManager::CurrentRoundId() == roundId ? GameManager::Current() : nullptr;
}

void Connect(Shell::Startup& app, WHSService& service)
{
    // The listeners keep copies of this lambda after Connect has returned. That works because it
    // captures only service, itself a reference to an object that lives on; a local captured this
    // way would dangle. The round id is read when the event comes.
    auto const log = [&](char const* event) { service.Analytics.LogWHSEvent(event, GameManager::CurrentRoundId()); };
    app.Listen(service.Manager.OnLoggedOut, [log] { log("LoggedOutHcpProvider"); });
    // An expired token is followed by OnLoggedOut, so it leaves two entries in the log.
    app.Listen(service.Manager.OnTokenExpiredLogout, [log] { log("TokenExpiredLogout"); });
    service.Rounds.OnForceIndependentSync = EditAndSend;
    service.Rounds.OnRefreshRequested = RefreshRound;
    service.Manager.OnHcpSyncCompleted = WHSHandicapUpdated::HandleHcpSyncCompletion;
    service.Rounds.OnHcpSendingFailed = WHSSendConfirm::HandleHcpSendFail;
    service.Rounds.OnHcpOverlayRequested = HandicapOverlay::Open;
}

// The federations' own pages link to "country/" and a code.
bool TryHandleCountryPath(std::string const& route, Shell::DeeplinkManager::Query const&)
{
    // The text may stand anywhere in the route: "app/country/es" is handled, "country" without the
    // slash is not.
    if (route.find("country/") == std::string::npos)
        return false;
    Shell::Router::Default();
    HandicapButton::OpenHandicap();
    return true;
}

Task<> OfferLoginAgain(WHSService& service)
{
    // Without a federation there is nothing to log in to, and a login that is back needs no
    // question.
    if (!service.Manager.Current() || service.Manager.IsLoggedIn())
        co_return;
    auto const answer = co_await Shell::PopupManager::Show("HCPLoginLost");
    if (answer == "OK")
        service.OpenProvider();
}

void ShowTypedUpdate(std::string const& typed)
{
    // Split at the first space: "18.0 17.2" gives 18.0 as the old index and 17.2 as the new one.
    // Without a space nothing happens, and the menu stays open.
    if (auto const space = typed.find(' '); space != std::string::npos) {
        Developers::CheatMenu::TryClose();
        WHSHandicapUpdated::Open(Handicap::FromUserString(typed.substr(0, space)).Value,
            Handicap::FromUserString(typed.substr(space + 1)).Value);
    }
}

}

void Start(Shell::Startup& app)
{
    auto& settings = Services::Need<Settings::AppSettingsService>();
    auto& service = app.Add<WHSService>(settings, Services::Need<Api::ISession>(), Services::Need<Shell::CurrentUser>(),
        Services::Need<Analytics::AnalyticsService>(), WHSProviderConfig::Load(),
        Services::Need<AppConfig>().DebugFlags.WHSService);
    // The callbacks are set before the loader and the openers are registered, so these find the
    // service connected.
    Connect(app, service);
    Services::Need<Shell::AppManager>().AddLoader(LoadLinkedAccounts);

    auto& golfbox = app.Add<GolfboxManager>(settings);
    // The handler itself can't wait for the popup, so the task is started and left to run.
    golfbox.OnLoginLost = [&service] { TaskUtils::Forget(OfferLoginAgain(service)); };
    Services::Need<Shell::DeeplinkManager>().AddOpener([&golfbox](std::string const& route, auto const& query) {
        return golfbox.TryOpenAsGolfboxRedirect(route, query);
    });
    Services::Need<Shell::DeeplinkManager>().AddOpener(TryHandleCountryPath);
    Developers::CheatMenu::AddElement({.Title = "Handicap update",
        .Text = "The old and the new index: 18.0 17.2",
        .Button = "Show",
        .OnClick = ShowTypedUpdate,
        .HasField = true});
    Developers::CheatMenu::AddElement("Handicap update", "Enqueue hcp update to test ActionQueue", "Enqueue", [] {
        Shell::ActionQueue::Enqueue(Shell::ActionQueue::HandicapUpdated, [] { WHSHandicapUpdated::Open(-54, -36); });
    });
}

}
