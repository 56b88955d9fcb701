#include "Lark/GameSession/Start.h"

#include "Lark/Analytics/AdjustManager.h"
#include "Lark/Analytics/FirebaseAnalyticsService.h"
#include "Lark/Api/Session.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/MatchPlayResolver.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Storage/Stores.h"

namespace Lark::GameSession {

namespace {

// The game service with the helpers that it refers to.
struct Parts {
    Api::ISession& Session = Services::Need<Api::ISession>();
    GameAnalytics Analytics{Services::Need<Analytics::AnalyticsService>(), Services::Need<Analytics::AdjustManager>(),
        Services::Get<Analytics::FirebaseAnalyticsService>()};
    MatchPlayResolver MatchPlay{Analytics};
    GameRouting Routing{Session, Analytics};
    GameService Service{
        Session, Services::Need<Storage::AppData>(), Services::Need<Storage::Stores>(), Analytics, MatchPlay, Routing};
};

}

void Start(Shell::Startup& app)
{
    auto const parts = std::make_shared<Parts>();
    auto& games = app.Register<GameService>(std::shared_ptr<GameService>(parts, &parts->Service));
    GameManager::Use(&games);
    app.AfterLoading([&] { games.Sync.SendAll(); }); // A start that reopens the last screen has no sign-in.
}

}
