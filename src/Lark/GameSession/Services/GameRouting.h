#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "Core/Error.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/GameSession/Model/MinimizedGameData.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::Results {
struct LegacyRoundObject;
}

namespace Lark::GameSession {

class GameAnalytics;

// Chooses and opens the screen by which the user enters a game. After an error nothing has been opened, and the caller
// shows it.
class GameRouting : public Trackable {
public:
    GameRouting(Api::ISession& session, GameAnalytics& analytics) : _session(session), _analytics(analytics) {}

    // A round id of 0 stands for the current round, except in the summary.
    void RouteToEnterScore(int64_t roundId = 0);
    void RouteToLeaderboards(int64_t roundId = 0, int64_t playerId = 0);
    void RouteToRoundSummaryView(int64_t roundId, int64_t userId);
    void RouteToGroupSelection();
    void RouteToMultiroundLandingPage();
    void RouteToMultiroundGroupsList();
    void RouteToMultiroundRoundSelect(int64_t roundId = 0);
    void RouteToMultiroundRoundManagement(int64_t roundId = 0);
    void RouteToMultiroundGroupSelect(int64_t roundId = 0);
    void RouteToRvBLandingPage(int64_t superGameId);
    void RouteToRvBRound(int64_t gameId);
    void RouteToRvBRoundSelect(int64_t superGameId);
    void RouteToRvBGroupSelect(int64_t roundId = 0);

    // Loads and opens a round from the list of that user's rounds. `source` names the screen, for analytics.
    Task<ErrorPtr> OpenRound(
        std::shared_ptr<Results::LegacyRoundObject> legacyRound, int64_t userId, std::string source);
    ErrorPtr TryOpenRound(Game::GameEventPtr const& game, int64_t roundId, int64_t userId); // Of the current game.
    ErrorPtr TryOpenUserTournament(); // The page of the current game's tournament.

    Task<ErrorPtr> JoinWithCode(std::string code); // A join code or a view code.
    Task<ErrorPtr> RejoinMinimizedGame(MinimizedGameData data);

private:
    ErrorPtr TryOpenOwnBusinessTournamentGame(
        Game::GameEvent const& game, Game::EventRound const& round, int64_t userId);
    void OpenCompletedUserTournament(Game::GameEvent const& game, int64_t roundId, int64_t userId, bool isAdmin);
    ErrorPtr Join(Game::GameEventPtr const& game, std::string const& code);
    Task<> JoinWithCodeAsSpectating(std::string code, Game::GameEventPtr game, Game::EventRoundPtr round);
    void JoinOrganizationGameWithCode(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);
    void JoinRvBWithGameCode(Game::GameEventPtr const& superGame);
    int64_t Me() const;

    Api::ISession& _session;
    GameAnalytics& _analytics;
};

}
