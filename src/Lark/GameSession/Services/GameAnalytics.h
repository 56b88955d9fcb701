/*
 * Declares the logger through which opening, loading and leaving a game report their events and
 * errors. GameOpener calls LoadById and OpenGame before it has a result and ExitGame before it
 * sends anything, so these events count attempts, not successes. Failures follow separately
 * through Error. The class owns none of the three services that it is built with.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "Core/Task.h"
#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/SuperGameEvent.h"
#include "Lark/GameSession/Model/GameIdType.h"

namespace Lark::Analytics {
// Declaring these two is enough here, as only a reference and a pointer to them are stored.
class AdjustManager;
class FirebaseAnalyticsService;
}

namespace Lark::GameSession {

// Logs the analytics events that concern a game, and adds a description of the game and the round to each. Games,
// rounds and groups may be null. The forms without a game use the current one.
class GameAnalytics : public Trackable {
public:
    using Properties = Analytics::AnalyticsService::Properties;
    using GamePtr = Game::GameEventPtr;
    using RoundPtr = Game::EventRoundPtr;

    // The members are references and a plain pointer, so all three services have to outlive this
    // object.
    GameAnalytics(Analytics::AnalyticsService& analytics, Analytics::AdjustManager& adjustManager,
        Analytics::FirebaseAnalyticsService* firebaseAnalytics);

    // The pairs are taken by value, so whatever is added to them doesn't reach the caller's own
    // set.
    void Log(std::string_view msg, Properties pairs = {});
    void Log(GamePtr const& game, std::string_view msg, Properties pairs = {});
    void Log(GamePtr const& game, RoundPtr const& round, std::string_view msg, Properties pairs = {});
    void Log(Game::SuperGameEventPtr const& superGame, std::string_view msg, Properties pairs = {});
    void Error(ErrorPtr const& err, Properties pairs = {});
    void Error(GamePtr const& game, ErrorPtr const& err, Properties pairs = {});
    void Error(GamePtr const& game, RoundPtr const& round, ErrorPtr const& err, Properties pairs = {});

    // ---- Playing ----
    Task<> LogStartGame(GamePtr game, RoundPtr round);
    // Call it just before adding a score. Only the first one of a round is reported.
    void TrySendGameStartAnalytics(GamePtr const& game, Game::HoleScorePtr const& holeScore);
    void TrackScoreEntryOpen(GamePtr const& game, RoundPtr const& round);
    void TrackGpsUsage(bool useGps);
    void TrackHideResultsUsage(bool isHidden);
    void TrackShareScorecard(GamePtr const& game, RoundPtr const& round);
    void TrackJoinGame(GamePtr const& game, RoundPtr const& round);

    // ---- Tournaments ----
    void TrackUserTournamentCreate();
    void TrackUserTournamentCreated(GamePtr const& game);
    void TrackUserTournament(GamePtr const& game);
    void TrackUserTournamentRoundView(GamePtr const& game, RoundPtr const& round, std::string_view roundStatus);
    void TrackUserTournamentRoundAdd(GamePtr const& game, RoundPtr const& round);
    void TrackRvBCreate();
    void TrackRvBTournamentCreated(Game::SuperGameEventPtr const& superGame);
    void TrackRvBTournament(Game::SuperGameEventPtr const& superGame);
    void TrackRvBTournamentEventAdd(GamePtr const& game, RoundPtr const& round);
    void TrackRvBTournamentRoundView(GamePtr const& game, RoundPtr const& round, std::string_view roundStatus);

    // ---- For GameManager ----
    void SetGame(GamePtr const& game, RoundPtr const& round, Game::RoundGroupPtr const& group);
    void LoadGame(GamePtr const& game, std::optional<int64_t> roundId, bool spectate, bool autoRoute);
    // Logged before the id is checked, so a blank id or "0" shows up here as well.
    void LoadById(std::string const& id, GameIdType type, bool spectate, bool autoRoute);
    // GameOpener::OpenGame goes on to its own LoadById, so one opening this way logs both events.
    void OpenGame(std::string const& id, GameIdType type, bool spectate);
    // Also called when no game is open; the game then has the id 0.
    void ExitGame(GamePtr const& game, bool endGame, bool autoRoute, bool forceRefreshTheGame);
    void GameEngineLoadError(ErrorPtr const& err);

private:
    // A coroutine may run on after its caller has returned, so the pointers are taken by value and
    // not by reference.
    Task<> LogGameStarted(GamePtr game, RoundPtr round);

    Analytics::AnalyticsService& _analytics;
    Analytics::AdjustManager& _adjustManager;
    Analytics::FirebaseAnalyticsService* _firebaseAnalytics; // May be null.
};

}
