#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Setup/Model/CompetitionInfo.h"
#include "Lark/Storage/Cache.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::Setup {

// The competitions that organisers run on courses.
class CompetitionAPI {
public:
    using Competitions = std::vector<CompetitionInfo>;

    explicit CompetitionAPI(Api::ISession& session) : _session(session) {}

    Task<Result<Competitions>> GetByCourseId(int64_t courseId, bool forceRefresh = false); // Cached for two minutes.
    Task<Result<CompetitionInfo>> Get(int64_t compId);
    // From the last list fetched for the course, however old it is.
    std::optional<CompetitionInfo> GetNoFetch(int64_t courseId, int64_t compId);
    // The server makes the game and uses up an attempt. Until the game has been opened, another call soon afterwards
    // returns the same one.
    Task<Result<CompetitionRound>> CreateRound(CompetitionRoundCreateRequest request);
    void NoteOpened(int64_t compId);
    void InvalidateCache() { _state.Reset(); }

private:
    struct State {
        Storage::Cache<Competitions> Cache{{.ExpirationTime = TimeSpan::FromMinutes(2), .ReturnsExpired = false}};
        Storage::Cache<CompetitionRound> Unopened{
            {.ExpirationTime = TimeSpan::FromMinutes(10), .ReturnsExpired = false}};
    };

    ErrorPtr Check(int64_t id) const;

    Api::ISession& _session;
    PerUser<State> _state;
};

class CompetitionService final : public IAppService {
public:
    explicit CompetitionService(Api::ISession& session) : API(session) {}

    CompetitionAPI API;
};

}
