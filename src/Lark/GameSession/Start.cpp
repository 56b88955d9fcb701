/*
 * Builds the game service and its helpers, registers the service, then connects it to the rest of
 * the app through listeners. Events from outside, such as a restored connection, make the service
 * send its unsent edits, while its own events feed the developer frame and the notice about
 * refused edits. The services fetched with Need must already be available when Start runs.
 */
#include "Lark/GameSession/Start.h"

#include "Core/TaskUtils.h"
#include "Lark/Analytics/AdjustManager.h"
#include "Lark/Analytics/FirebaseAnalyticsService.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Developers/Screens/DeveloperFrameManager.h"
#include "Lark/GameSession/Screens/PostRoundNotifications.h"
#include "Lark/GameSession/Screens/RoundNavigation.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/HoleNotesService.h"
#include "Lark/GameSession/Services/LiveResults.h"
#include "Lark/GameSession/Services/MatchPlayResolver.h"
#include "Lark/GameSession/Services/RefusedEdit.h"
#include "Lark/Shell/AppManager.h"
#include "Lark/Shell/Prompts/RateAppNotification.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Storage/Stores.h"

namespace Lark::GameSession {

namespace {

// The game service with the helpers that it refers to.
struct Parts {
    // Members are set up in this order and destroyed in reverse, so each one may refer only to
    // those above it. Service comes last because it is given all the others.
    Api::ISession& Session = Services::Need<Api::ISession>();
    GameAnalytics Analytics{Services::Need<Analytics::AnalyticsService>(), Services::Need<Analytics::AdjustManager>(),
        Services::Get<Analytics::FirebaseAnalyticsService>()};
    MatchPlayResolver MatchPlay{Analytics};
    GameRouting Routing{Session, Analytics};
    GameService Service{
        Session, Services::Need<Storage::AppData>(), Services::Need<Storage::Stores>(), Analytics, MatchPlay, Routing};
};

void ShowGameToAnalytics()
{
    auto& analytics = Services::Need<Analytics::AnalyticsService>();
    // This is worked out at each call, so the answer follows the current game. The test for the
    // service covers calls made while none is registered, which give 0.
    analytics.GetCurrentEventId = [] { return Services::Get<GameService>() ? GameManager::Current()->Id() : 0; };
    analytics.GetSpectateState = [&analytics] {
        // No value means that there is no game, which differs from false for a game that isn't
        // being spectated.
        return analytics.GetCurrentEventId() != 0 ? std::optional(GameManager::IsSpectating()) : std::nullopt;
    };
}

void ShowGameToDevelopers(Shell::Startup& app, GameService& games)
{

    auto& frame = Services::Need<Developers::DeveloperFrameManager>();
    app.Listen(GameManager::OnGameChanged(), [&frame](auto const& game, auto const& round, auto const&) {
        frame.SetGame(game->Id(), round ? round->Id() : 0);
    });
    app.Listen(GameManager::OnExitGame(), [&frame] { frame.SetGame(0, 0); });
    app.Listen(games.RvBService.OnSuperGameChanged,
        [&frame](auto const& event) { frame.SetSuperGame(event->Id(), event->ConfigVersion); });
}

}

void Start(Shell::Startup& app)
{
    auto const parts = std::make_shared<Parts>();
    // This pointer shares ownership of the whole Parts but points at its Service, so the helpers
    // live as long as anyone holds the service.
    auto& games = app.Register<GameService>(std::shared_ptr<GameService>(parts, &parts->Service));
    GameManager::Use(&games);
    auto const sendUnsent = [&] {
        TaskUtils::Forget(games.Sync.SendAll());
        games.RvBService.SendUnsent();
    };
    app.AfterLoading(sendUnsent); // A start that reopens the last screen has no sign-in.
    app.Listen(Api::Connection::OnBack(), sendUnsent);

    app.Listen(GameManager::OnGameChanged(), [&](auto const&...) { games.MatchPlay.OnGameChanged(); });

    app.Add<LiveResults>(games);
    app.Add<HoleNotesService>(parts->Session, Services::Need<Storage::AppData>());
    app.Add<RoundNavigation>(games.Routing, games);
    app.Listen(Services::Need<Shell::AppManager>().OnRefreshEnded, PostRoundUtils::ShowNotifications);
    app.Listen(Shell::RateAppNotification::OnClosed, PostRoundUtils::ShowNotifications);
    app.Listen(games.RvBService.OnEditsNotSent,
        [&](ErrorPtr const& error) { TellOfRefusedEdit(*games.RvBService.CurrentSuperGameEvent(), error); });
    ShowGameToAnalytics();
    ShowGameToDevelopers(app, games);
}

}
