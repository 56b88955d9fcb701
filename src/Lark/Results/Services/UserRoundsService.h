#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Lark/Base/Services.h"
#include "Lark/Results/Model/RoundHistory.h"
#include "Lark/Results/Model/RoundRemoval.h"
#include "Lark/Results/Services/UserGameAPI.h"
#include "Lark/Results/Services/UserGameStatsAPI.h"
#include "Lark/Results/Services/UserRoundListsAPI.h"
#include "Lark/Shell/Prompts/RateAppManager.h"

namespace Lark::GameSession {
class GameService;
}

namespace Lark::Results {

// The history of rounds: its lists and counts, and removing a round from it.
class UserRoundsService final : public IAppService, public Shell::IRoundCounts, public Trackable {
public:
    using Question = std::function<Task<std::optional<RoundRemoval>>(LegacyRoundPtr)>;
    using EventDeletion = std::function<Task<>(LegacyRoundPtr, std::function<void(bool isDeleted)> onDone)>;

    // `askCreator` is the screen that asks who removes a round of their own with other golfers in it. `deleteEvent` asks
    // the organiser of an event, and deletes it.
    UserRoundsService(
        Api::ISession& session, GameSession::GameService& gameService, Question askCreator, EventDeletion deleteEvent);

    UserGameAPI GamesAPI;
    UserRoundListsAPI ListsAPI;
    UserGameStatsAPI StatsAPI;

    // Asks the user, removes the round and shows what went wrong. Then it calls one of the callbacks, which may be
    // empty; neither is called for an organiser's round, which can't be removed. `tempSource` names the screen for
    // analytics. Several removals may be under way at once.
    Task<> DeleteRound(LegacyRoundPtr legacyRound, std::function<void()> onDelete, std::function<void()> onCancel,
        std::string tempSource);

    // Without a question. See UserGameAPI::DeleteGame.
    Task<ErrorPtr> DeleteGame(int64_t eventId, bool deleteForAll, int64_t newCreatorId);

    // "Game" and the date, with a number if another round that is loaded, or on the phone, has that name already.
    std::string GenerateNameForGame(DateTime day, std::optional<int64_t> gameId = {});
    static bool IsGeneratedName(std::string const& name, DateTime day);

    Task<Shell::RateAppManager::RoundCounts> GetRoundCounts(int64_t userId) override;

private:
    Task<bool> Remove(LegacyRoundPtr round, RoundHistory::Deletion deletion, std::string source);
    void HandleError(ErrorPtr const& error);

    Api::ISession& _session;
    GameSession::GameService& _games;
    Question _askCreator;
    EventDeletion _deleteEvent;
    PerUser<> _user;
};

}
