#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>

#include "Core/Handle.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/GameSession/Model/LocalGame.h"
#include "Lark/GameSession/Services/GameManager.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::GameSession {

class GameAnalytics;
class GameSync;
class RoundConfigStore;

// One opening of a game. Pages that lead to each other share it, so what is chosen on one counts on the others. While the
// game is the current one, CurrentGame has the values; these are how the user has left it.
struct OpenGame {
    Game::GameEventPtr Game;
    int64_t RoundId = 0;
    int64_t GroupId = 0;
    std::optional<int64_t> SelectedGroupId;
    int Hole = 1;
    bool IsSpectating = true;
    bool IsEditing = false;
    Game::LoadType LoadType;
    std::optional<FormerIds> Ids; // The server may replace negative ones meanwhile.
};

// Which game, round and group the user is in, and whether they may edit. Passes the game's changes on to GameSync, keeps
// the scoring engine up to date and tells the screens. GameManager.h describes the public functions.
class CurrentGame : public Trackable {
public:
    CurrentGame(Api::ISession& session, GameSync& sync, RoundConfigStore& roundConfigs, GameAnalytics& analytics);

    OnGameChangedEvent OnGameChanged;
    OnGameChangedEvent OnGameSyncedToServer;

    int Hole = 1;
    bool IsSpectating = true;
    bool IsEditing = false;

    Game::GameEventPtr const& Get() const { return _game; }
    int64_t RoundId() const { return _roundId; }
    int64_t GroupId() const { return _selectedGroupId.value_or(_groupId); }
    Game::EventRoundPtr Round() const { return _game->GetRoundById(RoundId()); }
    Game::RoundGroupPtr Group() const { return _game->GetGroupById(GroupId()); }
    bool CanEdit() const;

    void SetRoundId(int64_t roundId);
    void SetGroupId(int64_t groupId);
    void SetSelectedGroup(int64_t groupId);

    void SetGame(Game::GameEventPtr game, Game::EventRoundPtr round, Game::RoundGroupPtr group, bool invokeEvents);
    void Load(Game::GameEventPtr game, std::optional<int64_t> roundId, LoadOptions const& options, GameIdType idType);
    void Clear(); // Makes the empty game current.

    std::shared_ptr<OpenGame> const& Open() const { return _open; }
    // Makes that game current again. False if it is known to be gone, as it was deleted on this device.
    bool ReturnTo(std::shared_ptr<OpenGame> const& former);
    // The golfer has removed a game, perhaps the one whose page is open. That would hear no more of the others.
    void LeaveForgotten();

    void UpdateSpectateState(bool forceSpectate);
    void UpdateUserTournamentSpectateStateByLoadType();

    // Loads the engine and raises OnGameChanged in the next frame, once for all calls until then.
    Task<> InvokeEventsNextFrame();
    Task<> UntilAnnounced() const;

private:
    enum class Engine { Keep, Load };

    void Leave();
    Task<> RefreshAfterReturn();
    void MakeCurrent(Game::GameEventPtr const& game);
    void Watch(Game::GameEventPtr const& game);
    int64_t FindKeptGroup() const;
    int64_t FindSuccessor(FormerIds const& formerIds) const;
    int64_t FindFirstGroup() const;
    void RememberKeptGroup();
    Game::EventLoadType LoadedBy() const;
    void RememberLoadType(GameIdType idType);
    void StoreSpectateState(bool isSpectating);

    Task<> OfferToKeepScores(); // Of a game that has been deleted.
    void OnGamePropertyChanged(Game::GameChange change);
    void OnGameSynced(Game::GameEventPtr const& game, FormerIds const& formerIds);
    bool FindRoundAndGroup(FormerIds const& formerIds, bool isNewVersion); // False if the group has been deleted.
    void CheckIsScoringDisabled() const;
    void LoadEngine();
    void InvokeEvents(Engine engine);
    void InvokeSyncEvents(Engine engine);

    Api::ISession& _session;
    GameSync& _sync;
    RoundConfigStore& _roundConfigs;
    GameAnalytics& _analytics;

    std::shared_ptr<OpenGame> _open = std::make_shared<OpenGame>();
    Game::GameEventPtr _game = std::make_shared<Game::GameEvent>();
    int64_t _roundId = 0;
    int64_t _groupId = 0;
    std::optional<int64_t> _selectedGroupId;
    bool _isReturning = false; // The server hasn't said yet whether the game is still there.
    int _configVersion = 0; // Of the game before the latest answer.
    Game::LoadType _loadType;
    std::optional<TaskSource<>> _announcement; // While InvokeEventsNextFrame waits.
    Subscription _gameChanges;
    Subscriptions _answers;
};

}
