#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Core/Event.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/GameSession/Model/GameIdType.h"
#include "Lark/GameSession/Model/GameOptions.h"

namespace Lark::GameSession {

class GameService;

// The round and the group are null if the game has none with the current ids.
using OnGameChangedEvent = Event<Game::GameEventPtr const&, Game::EventRoundPtr const&, Game::RoundGroupPtr const&>;

// The game that the user is in (docs/games.md). Screens edit Current() and redraw at OnGameChanged; saving and sending
// happen by themselves.
//
// A game stays the same object while it is current or unsent, but an answer of the server replaces its rounds, groups,
// teams, players and negative ids. Look those up again at OnGameChanged and after a co_await.
//
// This is only the entrance: CurrentGame, GameSync, GameOpener and GameOrganizer do the work.
namespace GameManager {

// The service that these functions work on. Start sets it; a test with several phones switches between theirs.
void Use(GameService* service);
void Release(GameService const& service); // It is about to be destroyed.

// ---- State ----
Game::GameEventPtr const& Current(); // Never null. An empty game with the id 0 stands for none.
Game::EventRoundPtr CurrentRound(); // May be null, like the group.
Game::RoundGroupPtr CurrentGroup();
int64_t CurrentRoundId();
void SetCurrentRoundId(int64_t roundId); // From one real id to another, it loads the engine and raises OnGameChanged.
int64_t CurrentGroupId(); // The selected group, else the user's.
void SetCurrentGroupId(int64_t groupId); // Raises OnGameChanged.
void SetSelectedGroup(int64_t groupId); // For viewing; 0 for none. Raises nothing.
int CurrentHole(); // The one that score entry shows first.
void SetCurrentHole(int hole);
bool IsSpectating(); // The user only watches, and edits are refused.
void SetIsSpectating(bool isSpectating);
bool IsEditing(); // After the round: edits are taken from a spectator, too.
void SetIsEditing(bool isEditing);
void UpdateSpectateState(bool forceSpectate);
void UpdateUserTournamentSpectateStateByLoadType(); // Only who came with the join code may score.

// ---- Events ----
OnGameChangedEvent& OnGameChanged(); // The engine holds the new results by then. At most once a frame for edits.
Task<> UntilAnnounced(); // Until it has been raised for all edits so far.
OnGameChangedEvent& OnGameSyncedToServer(); // Follows OnGameChanged when the cause was an answer of the server.
Event<>& OnExitGame();

// ---- Opening and leaving ----
// For a game that is being set up. It goes to the server once it IsConfigured.
void SetGame(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group,
    bool invokeEvents);
// Chooses the round, group and hole, and whether the user spectates. Returns Current(), which is the device's own
// object of the game if that has unsent changes.
Game::GameEventPtr Load(Game::GameEventPtr const& game, std::optional<int64_t> roundId = {},
    LoadOptions const& options = {}, GameIdType idType = GameIdType::Event);
// Fetches the game and loads it. A game that is current or unsent opens without a network, too.
Task<Result<Game::GameEventPtr>> LoadById(std::string id, GameIdType idType, LoadOptions options = {});
// LoadById behind the loading indicator, then TryRouteUser.
Task<ErrorPtr> OpenGame(std::string id, GameIdType type, std::optional<int64_t> playerId, bool spectate);
// Opens the screen that fits the user's role in the game.
void TryRouteUser(Game::GameEventPtr const& game, std::string const& roundId, GameIdType type, bool spectate,
    std::optional<int64_t> playerId = {});
// Leaves the current game, also after an error: what is unsent stays on the device.
Task<ErrorPtr> Exit(ExitOptions options);
void Clear(bool retainSuperGame = false);

// ---- Sending ----
// While the result is kept, edits of the game that is current now are saved and announced but not sent, whichever is
// current later. Scores are still sent. End it, then call MarkCurrentAsDirty or ForceIndependentSync.
Subscription RegisterAutoSyncLimiter();
// Sends what is unsent.
Task<ErrorPtr> MarkCurrentAsDirty(SyncOptions options = {});
// Sends the whole game, despite limiters and an unfinished set-up. Call it after writing a field that raises no event.
Task<ErrorPtr> ForceIndependentSync(SyncOptions options = {});
// Sends what is unsent, by default despite limiters, and takes the server's state.
Task<ErrorPtr> ForceRefreshCurrentGame(RefreshOptions options = {});
Task<ErrorPtr> RefreshHandicaps(Game::GameEventPtr game);
// The handicap is in the server's sign. Without one the player gets their own index again.
Task<ErrorPtr> RefreshHandicap(Game::GameEventPtr game, int64_t userId, std::string handicap);

// ---- For the organiser of the current game ----
Task<ErrorPtr> ToggleCloseRound(int64_t roundId, bool close);
Task<ErrorPtr> DeleteRound(int64_t roundId);
Task<ErrorPtr> RemoveAllTeams();
Task<ErrorPtr> RemoveAllGroups(Game::EventRoundPtr const& round);
Task<ErrorPtr> RemoveAllTeamsAndGroups();

}

}
