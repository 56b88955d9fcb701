/*
 * Sends the requests for super game events and returns their answers as tasks. It holds no event
 * itself, only references to the session and the join codes, so copies of it, like the one in
 * RvBService, share both.
 */
#pragma once

#include <cstdint>
#include <string>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/SuperGameEvent.h"
#include "Lark/GameSession/Model/RvBResults.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::GameSession {

class JoinCodeStore;

// The server's calls for Red-vs-Blue events. Screens use RvBService.
class SuperGameAPI {
public:
    SuperGameAPI(Api::ISession& session, JoinCodeStore& joinCodes) : _session(session), _joinCodes(joinCodes) {}

    Task<Result<Game::SuperGameEventPtr>> LoadById(std::string id); // Remembers the event's join code.
    Task<Result<Game::SuperGameEventPtr>> Sync(Game::SuperGameEventPtr event); // Creates one with a negative id.
    Task<Result<Game::GameEventPtr>> AddChild(int64_t parentId, Game::GameEventPtr game);
    Task<Result<RvBSuperEventResults>> GetSuperEventResults(int64_t id);
    Task<Result<Game::SuperGameEventPtr>> RefreshPlayerHandicap(
        Game::SuperGameEventPtr event, int64_t userId, std::string handicap);
    Task<Result<Game::SuperGameEventPtr>> RefreshHandicaps(Game::SuperGameEventPtr event);

private:
    // Both must outlive this object and its running requests, since LoadById uses them after its
    // wait.
    Api::ISession& _session;
    JoinCodeStore& _joinCodes;
};

}
