#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Api/Model/User.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Results/Model/LegacyRoundObject.h"

namespace Lark::Api {
class RequestWrapper;
class ISession;
}

namespace Lark::GameSession {
class GameService;
}

namespace Lark::Storage {
class AppData;
}

namespace Lark::Results {

// Ongoing rounds, the people whom the user has played with, and deleting games.
class UserGameAPI : public Trackable {
public:
    using Rounds = std::vector<LegacyRoundPtr>;
    using Users = std::vector<Api::User>;

    UserGameAPI(Api::ISession& session, GameSession::GameService& games, Storage::AppData& appData);

    // Cached for two minutes. Without a fetch it also gives an older list, and none if no fetch has succeeded.
    Task<Result<Rounds>> OngoingRounds(int64_t userId, bool forceRefresh = false);
    std::optional<Rounds> OngoingRoundsNoFetch(int64_t userId);

    // Cached for five minutes.
    Task<Result<Users>> GetPlayedWith(bool forceRefresh = false);
    std::optional<Users> GetPlayedWithNoFetch(bool failIfExpired);

    // Deletes the game for everybody, or takes the user out of it. A creator who leaves names the next one, or with 0
    // leaves the choice to the server. A game that is gone already counts as deleted. One that was made here and may
    // never have been sent is deleted without waiting for the server.
    Task<ErrorPtr> DeleteGame(int64_t gameId, bool deleteForAll, int64_t newCreatorId);

    // Deletes for everybody what was only begun here, without waiting for the server.
    void GiveUp(int64_t gameId);

    // Tells the server about the deletions that it hasn't heard of.
    Task<> SendDeletions();

    // Takes a round that has been played out of the user's history. Everybody else keeps it as it is.
    Task<ErrorPtr> HideRound(int64_t gameId, int64_t roundId);

    // Drops a game, or all games of a tournament, from the user's cached ongoing rounds.
    void RemoveEvent(int64_t eventId, int64_t onlyRoundId = 0);
    Event<int64_t> OnEventRemoved; // Once for each game that was dropped.

    void Clear(); // Of the ongoing rounds.

private:
    struct State;

    Task<Result<std::optional<Rounds>>> FetchOngoingRounds(int64_t userId);
    Task<ErrorPtr> DeleteNewGame(int64_t gameId, int64_t newCreatorId);
    std::string DeletionsKey() const;
    Task<ErrorPtr> Remove(Api::RequestWrapper request, int64_t eventId, int64_t onlyRoundId);

    Api::ISession& _session;
    GameSession::GameService& _games;
    Storage::AppData& _appData;
    PerUser<State> _state;
};

}
