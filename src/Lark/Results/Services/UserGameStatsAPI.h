#pragma once

#include <cstdint>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Results/Model/GameStats.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::Results {

// The round counts of any user. Nothing is cached.
class UserGameStatsAPI {
public:
    explicit UserGameStatsAPI(Api::ISession& session) : _session(session) {}

    Task<Result<GameStats>> UserGameStats(int64_t userId) const;

private:
    Api::ISession& _session;
};

}
