#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "Core/Cancellation.h"
#include "Core/Event.h"
#include "Core/Handle.h"
#include "Lark/Base/ServerType.h"
#include "Lark/GameSession/Services/SuperGameAPI.h"

namespace Lark::Storage {
class AppData;
}

namespace Lark::GameSession {

// Caches the one Red-vs-Blue event that the user is working with, and sends its edits. Requests for it take turns, so
// their answers come in order; each answer is a new object.
//
// Edits that haven't reached the server are kept on the device until it takes or refuses them, apart for each user and
// server. They go out with SendUnsent, or in place of the next fetch.
class RvBService : public Trackable {
public:
    using EventResult = Result<Game::SuperGameEventPtr>;

    RvBService(SuperGameAPI api, Storage::AppData& appData) : _api(api), _appData(appData) {}

    void BeginSession(int64_t userId, ServerType server); // Reads that user's unsent edits.
    void EndSession(); // They stay on the device.
    void SendUnsent();

    // Raised when the cached event is replaced, and for edits that a limiter holds back.
    Event<Game::SuperGameEventPtr const&> OnSuperGameChanged;
    // Raised when edits that were sent unasked have failed. The caller of SyncSuperGame gets its error instead.
    Event<ErrorPtr const&> OnEditsNotSent;

    Game::SuperGameEventPtr const& CurrentSuperGameEvent() const { return _cachedGameEvent; } // Id 0 for none.

    Task<EventResult> LoadSuperEvent(int64_t id, int64_t configVersion); // From the cache if it has that version.
    bool ShouldUpdateEventData(int64_t id, int64_t configVersion) const;
    // A failure empties the cache and raises no event. Unsent edits stay, and without a network this event does.
    Task<EventResult> Load(std::string id);
    Task<ErrorPtr> Refresh(bool forceSync); // Fetches the cached event, or sends it.
    Task<ErrorPtr> SyncSuperGame(Game::SuperGameEventPtr superGame); // A failure leaves the cache as it was.
    Task<ErrorPtr> RefreshHandicap(Game::SuperGameEventPtr game, int64_t userId, std::string handicap);
    Task<EventResult> RefreshHandicaps(Game::SuperGameEventPtr superGameEvent);

    void MarkEdited(); // After an edit of the cached event that raises no event. It sends nothing.
    bool HasUnsentEdits() const { return _unsent.contains(_cachedGameEvent->Id()); }

    // These two leave the cache alone.
    Task<Result<Game::GameEventPtr>> AddChild(int64_t parentId, Game::GameEventPtr child);
    Task<Result<RvBSuperEventResults>> GetSuperEventResults(int64_t id) { return _api.GetSuperEventResults(id); }

    // While the result is kept, edits are announced but not sent. End it, then call SyncSuperGame.
    Subscription RegisterAutoSyncLimiter()
    {
        return _syncLimiters.Add([] {});
    }

    // The requests made so far still go out, but end with Error::Canceled() and don't reach the cache.
    void TryCancelRequests();
    void Clear(); // Unsent edits stay.
    void ReturnTo(Game::SuperGameEventPtr const& event); // One that was cached before.

    // Keeps the cache in step with the parent of the game that is being played.
    void OnGameSyncedToServer(Game::GameEvent const& game);

private:
    enum class OnFailure { KeepCache, EmptyCacheIfRefused, EmptyCache };
    using Request = std::function<Task<EventResult>()>;

    Task<EventResult> Enqueue(Request request, OnFailure onFailure = OnFailure::KeepCache);
    Task<EventResult> RunAfter(
        Task<EventResult> previous, Request request, OnFailure onFailure, CancellationToken token);
    Task<EventResult> Send(Game::SuperGameEventPtr event);
    Task<EventResult> SendUnasked(Game::SuperGameEventPtr event);
    Task<EventResult> SendOrFetch(std::string id);
    Task<EventResult> SendThen(
        Game::SuperGameEventPtr event, std::function<Task<EventResult>(Game::SuperGameEventPtr)> request);
    Task<EventResult> SendIfUnsent(int64_t id);
    void Cache(Game::SuperGameEventPtr event);
    void NoteEdit();
    void StoreUnsent();
    Task<> OnSuperGamePropertyChanged();

    SuperGameAPI _api;
    Storage::AppData& _appData;
    std::string _storageKey; // Empty outside a session.
    Game::SuperGameEventPtr _cachedGameEvent = std::make_shared<Game::SuperGameEvent>();
    std::map<int64_t, Game::SuperGameEventPtr> _unsent; // By id.
    Subscription _changes;
    Event<> _syncLimiters; // Never raised: its subscriptions are the limiters.
    Task<EventResult> _lastRequest = Task<EventResult>::FromValue(Game::SuperGameEventPtr());
    CancellationSource _cancellation;
    Game::EntryCounter _entries;
    uint64_t _editCount = 0; // Tells whether the cached event was edited while a request was under way.
    bool _isDirtyLocal = false; // The edits of this frame are yet to be sent or announced.
};

}
