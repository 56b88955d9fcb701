#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/GameSession/Model/GameIdType.h"
#include "Lark/Setup/Model/ContestResults.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::GameSession {

class JoinCodeStore;

// The status of an answer about results when the game itself has changed on the server, too.
inline constexpr int GameHasChanged = 205;

// The server's calls for games. Each sends one request and changes no game. The current game and the unsent ones are
// written through GameManager, which keeps their requests in order.
class GameAPI {
public:
    GameAPI(Api::ISession& session, JoinCodeStore& joinCodes) : _session(session), _joinCodes(joinCodes) {}

    Task<Result<Game::GameEventPtr>> LoadById(std::string id, GameIdType type); // Remembers the game's join code.
    Task<Result<Game::GameEventPtr>> Sync(Game::GameEventPtr game); // Creates a game that has a negative id.

    // Of the answered game only PlayedHoles is filled.
    Task<Result<Game::GameEventPtr>> SyncHoles(
        Game::GameEventPtr game, Game::HoleScores dirtyHoles, int64_t knownChange);
    Task<Result<Setup::ContestResults>> SyncContestResults(
        Game::GameEventPtr game, Setup::ContestResults dirtyContests);

    Task<Result<Game::GameEventPtr>> RefreshHandicaps(Game::GameEventPtr game);
    Task<Result<Game::GameEventPtr>> RefreshPlayerHandicap(
        Game::GameEventPtr game, int64_t userId, std::string handicap);

    Task<ErrorPtr> VerifyScores(int64_t roundId, std::vector<int64_t> playerIds);
    Task<ErrorPtr> CloseGroupInRound(Game::GameEventPtr game, int64_t roundId, int64_t groupId);

private:
    Api::ISession& _session;
    JoinCodeStore& _joinCodes;
};

// Null if a request may be sent.
ErrorPtr CheckRequest(Api::ISession& session, bool areArgumentsValid);

}
