#pragma once

#include <cstdint>
#include <optional>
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

namespace Lark::Storage {
class AppData;
}

namespace Lark::GameSession {

struct HoleNote {
    int Hole = 0;
    std::string Note;
    bool Reminder = false; // It is shown when the hole comes up in a round.

    friend bool operator==(HoleNote const&, HoleNote const&) = default;

    static MemberTable const& Members();
};

// The signed-in user's private notes on the holes of courses. Until the sign-out they are cached, and kept on the device
// for a course without a network.
class HoleNotesAPI : public Trackable {
public:
    using Notes = std::vector<HoleNote>;

    HoleNotesAPI(Api::ISession& session, Storage::AppData& appData) : _session(session), _appData(appData) {}

    Task<Result<Notes>> FetchByIds(int64_t courseId, bool forceRefresh = false);
    std::optional<Notes> GetKept(int64_t courseId) const; // None if they were never fetched.
    // A note without text has no reminder. Without a network it waits on the device until the course's notes are fetched
    // again. After a refusal the cache is as it was, and the caller shows the error.
    Task<ErrorPtr> SetNote(int64_t courseId, HoleNote holeNote);
    void InvalidateCache() { _cache.Reset(); }

private:
    struct State {
        Storage::Cache<Notes> ByCourse{Storage::CacheOptions()};
    };

    ErrorPtr Check(int64_t courseId) const;
    void Keep(int64_t courseId, Notes notes);
    std::string WaitingKey(int64_t courseId) const;
    Task<ErrorPtr> Send(int64_t courseId, HoleNote note);
    Task<Result<Notes>> SendWaitingAndFetch(int64_t courseId);

    Api::ISession& _session;
    Storage::AppData& _appData;
    PerUser<State> _cache;
};

class HoleNotesService final : public IAppService {
public:
    HoleNotesService(Api::ISession& session, Storage::AppData& appData) : API(session, appData) {}

    HoleNotesAPI API;
};

}
