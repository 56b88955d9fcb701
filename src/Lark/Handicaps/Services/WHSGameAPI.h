/*
 * Declares the requests for handicap rounds, which share one private sender and the session given
 * at construction.
 */
#pragma once

#include <cstdint>
#include <string>

#include "Core/Error.h"
#include "Core/Task.h"
#include "Lark/Handicaps/Model/WHSProvider.h"

namespace Lark::Api {
class ISession;
class RequestWrapper;
}

namespace Lark::Handicaps {

// The server's side of handicap rounds.
class WHSGameAPI {
public:
    explicit WHSGameAPI(Api::ISession& session) : _session(session) {}

    Task<ErrorPtr> IsRoundHCPValid(int64_t roundId, WHSProvider type);
    Task<ErrorPtr> ToggleHCPRoundOn(int64_t roundId, WHSProvider type);
    Task<ErrorPtr> ToggleHCPRoundOff(int64_t roundId);
    // The session must be valid although the user id is passed in. The id names the player whose
    // round is submitted.
    Task<ErrorPtr> SubmitHCPRound(
        int64_t roundId, int64_t userId, std::string const& marker, bool force, WHSProvider type);

private:
    Task<ErrorPtr> Send(int64_t roundId, Api::RequestWrapper request);

    Api::ISession& _session;
};

}
