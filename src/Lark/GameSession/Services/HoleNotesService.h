#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Handle.h"
#include "Core/Record.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Storage/Cache.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::GameSession {

struct HoleNote {
    int Hole = 0;
    std::string Note;
    bool Reminder = false; // It is shown when the hole comes up in a round.

    friend bool operator==(HoleNote const&, HoleNote const&) = default;

    static MemberTable const& Members();
};

// The signed-in user's private notes on the holes of courses. They are cached until sign-out.
class HoleNotesAPI : public Trackable {
public:
    using Notes = std::vector<HoleNote>;

    explicit HoleNotesAPI(Api::ISession& session) : _session(session) {}

    Task<Result<Notes>> FetchByIds(int64_t courseId, bool forceRefresh = false);
    // A note without text has no reminder. After an error the cache is as it was, and the caller shows the error.
    Task<ErrorPtr> SetNote(int64_t courseId, HoleNote holeNote);
    void InvalidateCache() { _cache.Reset(); }

private:
    struct State {
        Storage::Cache<Notes> ByCourse{Storage::CacheOptions()};
    };

    ErrorPtr Check(int64_t courseId) const;

    Api::ISession& _session;
    PerUser<State> _cache;
};

class HoleNotesService final : public IAppService {
public:
    explicit HoleNotesService(Api::ISession& session) : API(session) {}

    HoleNotesAPI API;
};

}
