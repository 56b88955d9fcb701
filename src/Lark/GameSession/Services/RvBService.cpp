/*
 * Holds the current Red-vs-Blue event and keeps it in step with the server. Requests for it form a
 * chain: RunAfter waits for the previous one, runs its own and decides what the answer does to the
 * cache. Edits are noted in _unsent, stored on the device and sent through Send, which drops them
 * once they are settled. After a wait, _editCount shows whether an edit came in between,
 * _storageKey whether the user has changed, and the token whether the answer is still wanted.
 * AddChild stays outside the chain.
 */
#include "Lark/GameSession/Services/RvBService.h"

#include <utility>
#include <vector>

#include "Core/EnumNames.h"
#include "Core/MainLoop.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Connection.h"
#include "Lark/Base/Happenings.h"
#include "Lark/Game/Model/Operations/GuestIds.h"
#include "Lark/Storage/AppData.h"

namespace Lark::GameSession {

using Api::Connection::IsMissing;
using Api::Connection::IsRefused;
using Game::SuperGameEventPtr;
using EventResult = RvBService::EventResult;

void RvBService::BeginSession(int64_t userId, ServerType server)
{
    // Also marks the session: requests copy the key and compare it after waiting. The server is
    // part of it, so edits meant for one server aren't sent to another.
    _storageKey = Storage::AppData::OwnedKey(userId, EnumText(server) + "/UnsentEvents");
    for (auto const& event : _appData.Get<std::vector<SuperGameEventPtr>>(_storageKey)) {
        if (event)
            _unsent[event->Id()] = event;
    }
}

void RvBService::EndSession()
{
    // Has to come first, as it needs both the key and the list. With the list already empty it
    // would remove the stored edits.
    StoreUnsent();
    _storageKey.clear();
    _unsent.clear();
    _entries = {};
    Clear();
}

void RvBService::SendUnsent()
{
    // With a token that is cancelled from the start, RunAfter sends the event but leaves the cache
    // alone. Only the cached event's answer may replace the cache.
    CancellationSource notForCache;
    notForCache.Cancel();
    // Loops over a copy, since sending takes entries out of _unsent. The request keeps the id
    // only, and looks the event up when its turn comes.
    for (auto const& [id, event] : std::map(_unsent)) {
        auto const token = event == _cachedGameEvent ? _cancellation.GetToken() : notForCache.GetToken();
        Request const send = [this, id] { return SendIfUnsent(id); };
        _lastRequest = RunAfter(_lastRequest, send, OnFailure::KeepCache, token);
    }
}

Task<EventResult> RvBService::LoadSuperEvent(int64_t id, int64_t configVersion)
{
    if (id < 1)
        co_return Error::InvalidParameters();
    if (!ShouldUpdateEventData(id, configVersion))
        co_return _cachedGameEvent;
    co_return co_await Load(std::to_string(id));
}

bool RvBService::ShouldUpdateEventData(int64_t id, int64_t configVersion) const
{
    return id == 0 || _cachedGameEvent->Id() != id || _cachedGameEvent->ConfigVersion != configVersion;
}

Task<EventResult> RvBService::Load(std::string id)
{
    // A passing failure leaves an event that is already cached in place. If another event was
    // asked for, any failure empties the cache, so that the old one isn't taken for it.
    bool const isCached = StringExtensions::AsLong(id) == _cachedGameEvent->Id();
    return Enqueue(
        [this, id] { return SendOrFetch(id); }, isCached ? OnFailure::EmptyCacheIfRefused : OnFailure::EmptyCache);
}

Task<ErrorPtr> RvBService::Refresh(bool forceSync)
{
    if (forceSync)
        co_return co_await SyncSuperGame(_cachedGameEvent);
    auto const event = co_await Load(std::to_string(_cachedGameEvent->Id()));
    // A cancelled load is no failure to the caller, as its answer just wasn't wanted any more.
    co_return event.Error() == Error::Canceled() ? ErrorPtr() : event.Error();
}

Task<ErrorPtr> RvBService::SyncSuperGame(SuperGameEventPtr superGame)
{
    Request const sync = [this, superGame] { return Send(superGame); };
    auto const event = co_await Enqueue(sync);
    co_return event.Error();
}

Task<ErrorPtr> RvBService::RefreshHandicap(SuperGameEventPtr game, int64_t userId, std::string handicap)
{
    Request const refresh = [=, this] {
        return SendThen(
            game, [=, this](SuperGameEventPtr event) { return _api.RefreshPlayerHandicap(event, userId, handicap); });
    };
    auto const event = co_await Enqueue(refresh);
    co_return event.Error();
}

Task<EventResult> RvBService::RefreshHandicaps(SuperGameEventPtr superGameEvent)
{
    return Enqueue([this, superGameEvent] {
        return SendThen(superGameEvent, [this](SuperGameEventPtr event) { return _api.RefreshHandicaps(event); });
    });
}

// Notes and stores the edit but sends nothing; that is left to a later request.
void RvBService::MarkEdited()
{
    NoteEdit();
    StoreUnsent();
}

Task<Result<Game::GameEventPtr>> RvBService::AddChild(int64_t parentId, Game::GameEventPtr child)
{
    if (parentId < 1)
        co_return Error::InvalidParameters();
    if (child && child->Rounds.empty())
        co_return Error::GameConfigurationFailed();
    if (!child || child->Parent.Id != 0)
        co_return Error::InvalidGame();
    auto const added = co_await _api.AddChild(parentId, child);
    if (!added.HasError())
        Happenings::Report(Happening::Round);
    co_return added;
}

// The new source is in place before the old one is cancelled, so later requests aren't affected.
// Earlier ones may still reach the server, but RunAfter discards their answers.
void RvBService::TryCancelRequests() { std::exchange(_cancellation, {}).Cancel(); }

void RvBService::Clear()
{
    TryCancelRequests();
    Cache(std::make_shared<Game::SuperGameEvent>());
    OnSuperGameChanged(SuperGameEventPtr(_cachedGameEvent));
}

void RvBService::ReturnTo(SuperGameEventPtr const& event)
{
    TryCancelRequests();
    // Unsent edits of the same event go before the given object, which may lack them.
    auto const unsent = _unsent.find(event->Id());
    Cache(unsent == _unsent.end() ? event : unsent->second);
    OnSuperGameChanged(SuperGameEventPtr(_cachedGameEvent));
}

void RvBService::OnGameSyncedToServer(Game::GameEvent const& game)
{
    if (game.Id() < 0 || game.Parent.Id == 0 || game.GetGameEventType() != Game::GameEventType::RedsVsBlue)
        return;
    // Loads the parent if another event is cached, or an older version: with 4 cached and 5 in the
    // game it loads, with 5 in both it doesn't.
    if (_cachedGameEvent->Id() != game.Parent.Id || _cachedGameEvent->ConfigVersion < game.Parent.ConfigVersion)
        TaskUtils::Forget(Load(std::to_string(game.Parent.Id)));
}

Task<EventResult> RvBService::Enqueue(Request request, OnFailure onFailure)
{
    // The token is taken now and not when the turn comes, so that Clear also discards the answers
    // of requests that are still waiting.
    return _lastRequest = RunAfter(_lastRequest, std::move(request), onFailure, _cancellation.GetToken());
}

Task<EventResult> RvBService::RunAfter(
    Task<EventResult> previous, Request request, OnFailure onFailure, CancellationToken token)
{
    auto const owner = _storageKey;
    TaskSource<> const turn; // However the previous request has ended.
    previous.OnEnd([turn] { turn.SetCompleted(); });
    co_await turn.GetTask();
    if (owner != _storageKey) // It would go out in another user's name.
        co_return Error::Canceled();

    // Read only when the turn has come: edits made during the wait are already in the event that
    // is sent, and only later ones make its answer outdated.
    auto const editCount = _editCount;
    auto const answer = co_await request();
    if (token.IsCancelled())
        co_return Error::Canceled();
    auto const& event = answer.Value();
    // An edit made meanwhile stays in the cache, and is sent next.
    bool const isEdited = editCount != _editCount;
    if (!event) {
        // An answer with neither an event nor an error counts as a refusal, too.
        bool const isRefused = !answer.HasError() || !answer.Error()->IsTransient();
        bool const empties =
            onFailure == OnFailure::EmptyCache || (onFailure == OnFailure::EmptyCacheIfRefused && isRefused);
        if (empties && !isEdited && !HasUnsentEdits())
            Cache(std::make_shared<Game::SuperGameEvent>());
        co_return answer.HasError() ? answer.Error() : Error::InvalidGame();
    }
    // If an edit raises the count from 3 to 4 during the request, the answer lacks that edit. It
    // is dropped, and the caller gets the cached event.
    if (isEdited && event->Id() == _cachedGameEvent->Id())
        co_return _cachedGameEvent;
    // Has to come before Cache, which replaces the event that the guest ids are taken from.
    if (event->Id() == _cachedGameEvent->Id())
        Game::PassOnGuestIds(*_cachedGameEvent, *event);
    Cache(event);
    OnSuperGameChanged(event);
    co_return answer;
}

Task<EventResult> RvBService::Send(SuperGameEventPtr event)
{
    auto const editCount = _editCount;
    auto const owner = _storageKey;
    auto const answer = co_await _api.Sync(event);
    if (owner != _storageKey)
        co_return Error::Canceled();
    // A success settles the edits only if none was added meanwhile. A refusal settles them as
    // well, while after other errors they stay for the next attempt. The entry is compared by
    // pointer, so another object under the same id is kept.
    bool const isSettled = answer.HasError() ? IsRefused(*answer.Error()) : editCount == _editCount;
    if (isSettled && std::erase_if(_unsent, [&](auto const& entry) { return entry.second == event; }) > 0)
        StoreUnsent();
    // The load after a refusal is started but not awaited: it queues behind the request that is
    // running here, and each would wait for the other.
    if (!answer.HasError())
        Happenings::Report(Happening::Round);
    else if (IsRefused(*answer.Error()) && !IsMissing(*answer.Error()) && event == _cachedGameEvent && event->Id() > 0)
        TaskUtils::Forget(Load(std::to_string(event->Id()))); // Or the next edit would send the same again.
    co_return answer;
}

// Reports passing failures, too, unlike SendIfUnsent, but no cancellation.
Task<EventResult> RvBService::SendUnasked(SuperGameEventPtr event)
{
    auto const answer = co_await Send(event);
    if (answer.HasError() && answer.Error() != Error::Canceled())
        OnEditsNotSent(answer.Error());
    co_return answer;
}

Task<EventResult> RvBService::SendOrFetch(std::string id)
{
    // Unsent edits are sent instead of fetching the event, as the answer to that brings the event
    // as well. Only after a refusal is the server's state fetched.
    if (auto const found = _unsent.find(StringExtensions::AsLong(id)); found != _unsent.end()) {
        auto const edited = found->second;
        auto const token = _cancellation.GetToken();
        auto const sent = co_await SendUnasked(edited);
        if (!sent.HasError())
            co_return sent;
        if (!IsRefused(*sent.Error())) {
            // The server didn't take the edits for now, so the edited event from the device is
            // shown instead, unless the load was cancelled meanwhile.
            if (!token.IsCancelled() && edited != _cachedGameEvent)
                Cache(edited);
            co_return sent;
        }
    }
    co_return co_await _api.LoadById(id);
}

// The request's answer would replace the unsent edits.
Task<EventResult> RvBService::SendThen(
    SuperGameEventPtr event, std::function<Task<EventResult>(SuperGameEventPtr)> request)
{
    if (event && _unsent.contains(event->Id())) {
        auto const sent = co_await Send(_unsent.at(event->Id()));
        if (sent.HasError())
            co_return sent;
        event = sent.Value();
    }
    co_return co_await request(event);
}

// Nobody is waiting for it, so only a refusal is worth telling, and not that of a deleted event.
Task<EventResult> RvBService::SendIfUnsent(int64_t id)
{
    // An earlier request in the chain may have sent it by now.
    if (!_unsent.contains(id))
        co_return Error::Canceled();
    auto const answer = co_await Send(_unsent.at(id));
    if (answer.HasError() && IsRefused(*answer.Error()) && !IsMissing(*answer.Error()))
        OnEditsNotSent(answer.Error());
    co_return answer;
}

void RvBService::Cache(SuperGameEventPtr event)
{
    _cachedGameEvent = std::move(event);
    _isDirtyLocal = false;
    // The new subscription takes the place of the one to the previous event, whose changes no
    // longer count as edits.
    _changes = _cachedGameEvent->PropertyChanged.Add(
        [this](Game::GameChange) { TaskUtils::Forget(OnSuperGamePropertyChanged()); });
}

void RvBService::NoteEdit()
{
    ++_editCount;
    _entries.CountNext(_cachedGameEvent->Entries);
    // An event without a positive id is counted as edited, but not kept for sending later.
    if (_cachedGameEvent->Id() > 0)
        _unsent[_cachedGameEvent->Id()] = _cachedGameEvent;
}

void RvBService::StoreUnsent()
{
    if (_storageKey.empty())
        return;
    std::vector<SuperGameEventPtr> events;
    for (auto const& [id, event] : _unsent)
        events.push_back(event);
    if (events.empty())
        _appData.Remove({_storageKey});
    else
        _appData.Set(_storageKey, std::move(events));
}

Task<> RvBService::OnSuperGamePropertyChanged()
{
    NoteEdit();
    // Each change is counted, but only the first one goes on: an edit that raises three changes
    // within a frame is stored and sent once.
    if (std::exchange(_isDirtyLocal, true))
        co_return;
    // Taken before the wait, as another event may be cached by the next frame and the edit belongs
    // to this one.
    auto const event = _cachedGameEvent;
    auto const token = _cancellation.GetToken();
    bool const isLimited = _syncLimiters.HasListeners();
    co_await MainLoop::NextFrame(); // An edit of several steps is complete by then.
    StoreUnsent();
    // Cache has reset the flag for a new event, whose own edit may have set it again since.
    if (event == _cachedGameEvent)
        _isDirtyLocal = false;
    // With a listener on _syncLimiters, or for an event with id 0, nothing is sent here, and only
    // the local change is announced.
    if (!isLimited && event->Id() != 0) {
        // With the edit's own token: an event that was cleared meanwhile is sent, but doesn't come back.
        Request const sync = [this, event] { return SendUnasked(event); };
        _lastRequest = RunAfter(_lastRequest, sync, OnFailure::KeepCache, token);
    } else if (event == _cachedGameEvent) {
        OnSuperGameChanged(event);
    }
}

}
