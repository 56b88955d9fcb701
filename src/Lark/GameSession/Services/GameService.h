#pragma once

#include "Core/Handle.h"
#include "Lark/Base/Services.h"
#include "Lark/GameSession/Services/CurrentGame.h"
#include "Lark/GameSession/Services/GameAPI.h"
#include "Lark/GameSession/Services/GameEventLocalStore.h"
#include "Lark/GameSession/Services/GameOpener.h"
#include "Lark/GameSession/Services/GameOrganizer.h"
#include "Lark/GameSession/Services/GameSync.h"
#include "Lark/GameSession/Services/JoinCodeStore.h"
#include "Lark/GameSession/Services/RoundConfigStore.h"
#include "Lark/GameSession/Services/RvBService.h"

namespace Lark::Api {
struct SessionData;
}

namespace Lark::Storage {
class Stores;
}

namespace Lark::GameSession {

class GameAnalytics;
class GameRouting;
class MatchPlayResolver;

// Holds the parts of the game session, and follows sign-in and sign-out for them. Screens get it with Services::Need,
// but reach the current game through GameManager.
class GameService final : public IAppService, public Trackable {
public:
    GameService(Api::ISession& session, Storage::AppData& appData, Storage::Stores const& stores,
        GameAnalytics& analytics, MatchPlayResolver& matchPlay, GameRouting& routing);
    ~GameService() override { GameManager::Release(*this); }

    GameAnalytics& Analytics;
    MatchPlayResolver& MatchPlay;
    GameRouting& Routing;
    JoinCodeStore JoinCodes;
    GameSession::GameAPI GameAPI;
    GameSession::RoundConfigStore RoundConfigStore;
    GameEventLocalStore LocalEventStore;
    GameSession::RvBService RvBService;

    // Behind GameManager.
    GameSync Sync;
    CurrentGame Current;
    GameOpener Opener;
    GameOrganizer Organizer;

    // Whether the user wants distances during a round. It belongs to the device, not to the user.
    bool IsGpsEnabled() const;
    void SetIsGpsEnabled(bool isEnabled);

    // Tells the server that the group has checked its scores. A failure is shown to the user, and gives false.
    Task<bool> VerifyScores(Game::EventRoundPtr round, Game::RoundGroupPtr group);

    // For a game that the server refuses because of one player.
    Task<> OfferToSendWithout(GameSenderPtr sender);

    // Changes when a session ends. Compare it across a wait.
    int SessionNumber() const { return _sessionNumber; }

private:
    void OnAuthenticated(Api::SessionData const& session);
    void EndSession();

    int _sessionNumber = 0;
    Subscriptions _subscriptions;
};

}
