/*
 * Free functions that pass each call on to the one GameService in use, so that callers need no
 * reference to it. State goes to its Current, opening and leaving to its Opener, and the
 * organiser's actions to its Organizer. The sending functions do a little more: they check the
 * current game, announce the change and use the sender that Sync holds for that game.
 */
#include "Lark/GameSession/Services/GameManager.h"

#include <stdexcept>

#include "Core/TaskUtils.h"
#include "Lark/GameSession/Services/GameService.h"

namespace Lark::GameSession::GameManager {

using Game::GameEventPtr;

namespace {

// Not owned. Use sets it, and Release has to clear it before the service is destroyed.
GameService* s_service = nullptr;

// Every access goes through here, so a call before Use or after Release throws instead of
// following a null pointer.
GameService& Games()
{
    if (!s_service)
        throw std::logic_error("GameManager is used while the game session isn't running");
    return *s_service;
}

// Lets functions that aren't coroutines answer at once. A null error means success.
Task<ErrorPtr> Done(ErrorPtr error = nullptr) { return Task<ErrorPtr>::FromValue(std::move(error)); }

bool MaySend(SyncOptions const& options) { return options.SyncInSpectateMode || Games().Current.CanEdit(); }

// The events come with the next frame and nobody waits for them here.
void Announce(SyncOptions const& options)
{
    if (!options.IgnoreLocalEvents)
        TaskUtils::Forget(Games().Current.InvokeEventsNextFrame());
}

// The arguments are taken by value because they are still needed after the co_await.
Task<ErrorPtr> RefreshHandicapsOf(GameEventPtr game, std::optional<int64_t> userId, std::string handicap)
{
    if (!game || game->Id() == 0)
        co_return Error::InvalidParameters();
    auto const error = co_await Games().Sync.Hold(game)->RefreshHandicaps(userId, std::move(handicap));
    // The user may have opened another game during the request, so the ids are compared. Round and
    // group are looked up again, as the answer may have replaced them; setting the same game once
    // more raises the events.
    if (!error && Current()->Id() == game->Id())
        SetGame(Current(), CurrentRound(), CurrentGroup(), /*invokeEvents=*/true);
    co_return error;
}

}

void Use(GameService* service) { s_service = service; }

void Release(GameService const& service)
{
    // If another service has been put in use meanwhile, the end of the old one must not take it
    // away.
    if (s_service == &service)
        s_service = nullptr;
}

// ---- State ----

GameEventPtr const& Current() { return Games().Current.Get(); }
Game::EventRoundPtr CurrentRound() { return Games().Current.Round(); }
Game::RoundGroupPtr CurrentGroup() { return Games().Current.Group(); }
int64_t CurrentRoundId() { return Games().Current.RoundId(); }
void SetCurrentRoundId(int64_t roundId) { Games().Current.SetRoundId(roundId); }
int64_t CurrentGroupId() { return Games().Current.GroupId(); }
void SetCurrentGroupId(int64_t groupId) { Games().Current.SetGroupId(groupId); }
void SetSelectedGroup(int64_t groupId) { Games().Current.SetSelectedGroup(groupId); }
int CurrentHole() { return Games().Current.Hole; }
void SetCurrentHole(int hole) { Games().Current.Hole = hole; }
bool IsSpectating() { return Games().Current.IsSpectating; }
void SetIsSpectating(bool isSpectating) { Games().Current.IsSpectating = isSpectating; }
bool IsEditing() { return Games().Current.IsEditing; }
void SetIsEditing(bool isEditing) { Games().Current.IsEditing = isEditing; }
void UpdateSpectateState(bool forceSpectate) { Games().Current.UpdateSpectateState(forceSpectate); }
void UpdateUserTournamentSpectateStateByLoadType() { Games().Current.UpdateUserTournamentSpectateStateByLoadType(); }

// ---- Events ----

OnGameChangedEvent& OnGameChanged() { return Games().Current.OnGameChanged; }
Task<> UntilAnnounced() { return Games().Current.UntilAnnounced(); }
OnGameChangedEvent& OnGameSyncedToServer() { return Games().Current.OnGameSyncedToServer; }
Event<>& OnExitGame() { return Games().Opener.OnExitGame; }

// ---- Opening and leaving ----

void SetGame(
    GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group, bool invokeEvents)
{
    Games().Current.SetGame(game, round, group, invokeEvents);
}

GameEventPtr Load(
    GameEventPtr const& game, std::optional<int64_t> roundId, LoadOptions const& options, GameIdType idType)
{
    Games().Current.Load(game, roundId, options, idType);
    return Current();
}

Task<Result<GameEventPtr>> LoadById(std::string id, GameIdType idType, LoadOptions options)
{
    return Games().Opener.LoadById(std::move(id), idType, options);
}

Task<ErrorPtr> OpenGame(std::string id, GameIdType type, std::optional<int64_t> playerId, bool spectate)
{
    return Games().Opener.OpenGame(std::move(id), type, playerId, spectate);
}

void TryRouteUser(GameEventPtr const& game, std::string const& roundId, GameIdType type, bool spectate,
    std::optional<int64_t> playerId)
{
    Games().Opener.TryRouteUser(game, roundId, type, spectate, playerId);
}

Task<ErrorPtr> Exit(ExitOptions options) { return Games().Opener.Exit(options); }
void Clear(bool retainSuperGame) { Games().Opener.Clear(retainSuperGame); }

// ---- Sending ----

Subscription RegisterAutoSyncLimiter() { return Games().Sync.AddLimiter(); }

Task<ErrorPtr> MarkCurrentAsDirty(SyncOptions options)
{
    // Having no game, or one that may not be edited, counts as success here, so this can be called
    // after any edit.
    if (!MaySend(options) || Current()->Id() == 0)
        return Done();
    auto const sender = Games().Sync.Hold(Current());
    // Without marks nothing is saved, announced or sent.
    if (!sender->Local()->HasMarks())
        return Done();
    // Saving comes before sending, so the changes are on the device even if the server can't be
    // reached.
    Games().LocalEventStore.Save(sender->Local()); // Scores may have been added without an event.
    Announce(options);
    return sender->Send();
}

Task<ErrorPtr> ForceIndependentSync(SyncOptions options)
{
    // A spectator gets success without anything being sent, but a missing game is an error, unlike
    // in MarkCurrentAsDirty.
    if (!MaySend(options))
        return Done();
    if (Current()->Id() == 0)
        return Done(Error::InvalidGame());
    Announce(options);
    // No marks are asked for: the whole game goes out even if nothing is known to have changed.
    return Games().Sync.Hold(Current())->SendWholeGame(HoldBack::Never);
}

Task<ErrorPtr> ForceRefreshCurrentGame(RefreshOptions options)
{
    // There is no check for spectating, so those who only watch can refresh, too.
    if (Current()->Id() == 0)
        return Done(Error::InvalidGame());
    auto const sender = Games().Sync.Hold(Current());
    auto const holdBack = options.KeepsLimiters ? HoldBack::ForLimitersAndSetUp : HoldBack::ForSetUp;
    // Send deals with unsent changes only, while Refresh also fetches the server's state.
    return options.SkipRefreshOnNoSync ? sender->Send(holdBack) : sender->Refresh(holdBack);
}

Task<ErrorPtr> RefreshHandicaps(GameEventPtr game) { return RefreshHandicapsOf(std::move(game), std::nullopt, ""); }

Task<ErrorPtr> RefreshHandicap(GameEventPtr game, int64_t userId, std::string handicap)
{
    return RefreshHandicapsOf(std::move(game), userId, std::move(handicap));
}

// ---- For the organiser ----

Task<ErrorPtr> ToggleCloseRound(int64_t roundId, bool close)
{
    return Games().Organizer.ToggleCloseRound(roundId, close);
}
Task<ErrorPtr> DeleteRound(int64_t roundId) { return Games().Organizer.DeleteRound(roundId); }
Task<ErrorPtr> RemoveAllTeams() { return Games().Organizer.RemoveAllTeams(); }
Task<ErrorPtr> RemoveAllGroups(Game::EventRoundPtr const& round) { return Games().Organizer.RemoveAllGroups(round); }
Task<ErrorPtr> RemoveAllTeamsAndGroups() { return Games().Organizer.RemoveAllTeamsAndGroups(); }

}
