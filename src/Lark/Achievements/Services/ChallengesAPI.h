#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Achievements/Model/Challenge.h"
#include "Lark/Base/AnswerGuard.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Storage/Cache.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::Storage {
class KeyValueStore;
}

namespace Lark::Achievements {

// The signed-in golfer's challenges. All readers share the same objects until the next fetch, so joining or seeing one
// shows everywhere. After an error nothing has changed here.
class ChallengesAPI final : public IAppService, public IRefresh, public Trackable {
public:
    using OptInAnswers = std::map<std::string, std::string>;

    static constexpr TimeSpan StoreExpiry = TimeSpan::FromMinutes(15);

    ChallengesAPI(Api::ISession& session, std::shared_ptr<Storage::KeyValueStore> store);

    ChallengesById Challenges() const; // The stored ones that haven't expired.
    // After each request for the list, also a failed one, and after MarkAllAsSeen.
    Event<ChallengesById const&> OnChallengesLoaded;

    Task<ErrorPtr> Fetch(bool forceRefresh = false); // Sends nothing within five minutes of a success, unless forced.
    void Refresh(bool forceRefresh) override; // Never forces.
    void ForceRefresh();
    Task<Result<ChallengePtr>> Get(std::string id, bool forceRefresh = false);

    Task<ErrorPtr> Join(ChallengePtr challenge, std::optional<OptInAnswers> data = {});
    Task<ErrorPtr> Leave(int64_t userId, ChallengePtr challenge);
    Task<ErrorPtr> MarkAsSeen(ChallengePtr challenge);
    Task<ErrorPtr> MarkAllAsSeen();

    Task<ErrorPtr> RefreshProgress(); // The server counts again. The next fetch brings the figures.
    Task<Result<ChallengeList>> CheckCompleted(int64_t userId); // The server reports each completion once.
    Task<> UpdateChallengeStates(); // After a round.

    // The challenges to promote now. They aren't returned again for ChallengePromoPeriodInDays.
    ChallengeList GetPromos();
    void SetPromoTimers(ChallengeList const& challenges);

private:
    using PromoTimers = std::map<std::string, int64_t>; // Unix seconds, by the id of the challenge.

    struct State {
        Storage::Cache<bool> Loads{{.ExpirationTime = TimeSpan::FromMinutes(5),
            .ReturnsExpired = false,
            .OutdatedBy = {Happening::Round, Happening::Challenge}}};
        AnswerGuard Guard;
    };

    Task<Result<bool>> Load();
    Task<ErrorPtr> SendSeen(ChallengeList challenges);
    std::optional<PromoTimers> ReadPromoTimers() const;
    void ClearStoredChallenges(); // Keeps the timers.
    void ClearStore();
    void OnOutdated();

    Api::ISession& _session;
    std::shared_ptr<Storage::KeyValueStore> _store;
    PerUser<State> _state{[this] { ClearStore(); }};
    Subscription _happenings = Happenings::Listen({Happening::Round, Happening::Challenge}, [this] { OnOutdated(); });
    Subscription _authenticated;
    Subscription _languageChanged;
    bool _isOutdated = false; // What is stored is in another language or lacks a round, until it has been loaded again.
};

}
