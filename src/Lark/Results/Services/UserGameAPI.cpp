#include "Lark/Results/Services/UserGameAPI.h"

#include <algorithm>
#include <set>

#include "Core/EnumNames.h"
#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/SessionErrors.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Storage/Cache.h"

namespace Lark::Results {

using Api::APIRequest;

namespace {

// Holds optional lists, so that no list can be told from an empty one. The key is the endpoint.
template<typename List>
using ListCache = Storage::Cache<std::optional<List>>;

std::string OngoingEndpoint(int64_t userId) { return Format::Text("user/{0}/ongoingrounds", userId); }
constexpr char PlayedWithEndpoint[] = "user/me/rounds/playedwith";

template<typename List>
Task<Result<List>> Unwrap(Task<Result<std::optional<List>>> fetch)
{
    auto const list = co_await fetch;
    if (list.HasError())
        co_return list.Error();
    co_return list.Value().value_or(List());
}

// The games on this phone with a round under way. The server lists all of these.
std::vector<int64_t> FindBegunCopies(GameSession::GameEventLocalStore const& store)
{
    std::vector<int64_t> ids;
    for (auto const& copy : store.GetCopies()) {
        auto const round = store.FindRoundInPlay(*copy->Game);
        if (round && round->StartTime() <= Device::Clock::Get().UtcNow())
            ids.push_back(copy->Game->Id());
    }
    return ids;
}

}

struct UserGameAPI::State {
    ListCache<Rounds> Ongoing{
        {.ExpirationTime = TimeSpan::FromMinutes(2), .ReturnsExpired = false, .OutdatedBy = {Happening::Round}}};
    ListCache<Users> PlayedWith{
        {.ExpirationTime = TimeSpan::FromMinutes(5), .ReturnsExpired = false, .OutdatedBy = {Happening::Round}}};
};

UserGameAPI::UserGameAPI(Api::ISession& session, GameSession::GameService& games, Storage::AppData& appData)
    : _session(session), _games(games), _appData(appData)
{
}

Task<Result<UserGameAPI::Rounds>> UserGameAPI::OngoingRounds(int64_t userId, bool forceRefresh)
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    if (userId == 0)
        co_return Error::InvalidParameters();
    auto const fetch = [&] { return FetchOngoingRounds(userId); };
    auto const fetching = Unwrap<Rounds>(_state->Ongoing.Get(OngoingEndpoint(userId), fetch, forceRefresh));
    co_return co_await fetching;
}

// A round that has ended on another phone would be ongoing again here as soon as there is no network.
Task<Result<std::optional<UserGameAPI::Rounds>>> UserGameAPI::FetchOngoingRounds(int64_t userId)
{
    auto const state = _state.Hold();
    bool const isOwn = userId == _session.Data().UserId;
    auto const begun = isOwn ? FindBegunCopies(_games.LocalEventStore) : std::vector<int64_t>();
    auto const fetching = APIRequest::Get(OngoingEndpoint(userId), 2).Do<std::optional<Rounds>>();
    auto const answer = co_await fetching;
    if (answer.HasError() || !answer.Value() || !state.IsCurrent())
        co_return answer;
    for (int64_t const gameId : begun) {
        bool const isOngoing = std::ranges::any_of(
            *answer.Value(), [&](LegacyRoundPtr const& round) { return round && round->EventId == gameId; });
        if (!isOngoing)
            _games.LocalEventStore.RemoveCopy(gameId);
    }
    co_return answer;
}

std::optional<UserGameAPI::Rounds> UserGameAPI::OngoingRoundsNoFetch(int64_t userId)
{
    return _state->Ongoing.GetNoFetch(OngoingEndpoint(userId));
}

Task<Result<UserGameAPI::Users>> UserGameAPI::GetPlayedWith(bool forceRefresh)
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    auto const fetch = [] { return APIRequest::Get(PlayedWithEndpoint, 3).Do<std::optional<Users>>(); };
    auto const fetching = Unwrap<Users>(_state->PlayedWith.Get(PlayedWithEndpoint, fetch, forceRefresh));
    co_return co_await fetching;
}

std::optional<UserGameAPI::Users> UserGameAPI::GetPlayedWithNoFetch(bool failIfExpired)
{
    return _state->PlayedWith.GetNoFetch(PlayedWithEndpoint, failIfExpired);
}

Task<ErrorPtr> UserGameAPI::DeleteGame(int64_t gameId, bool deleteForAll, int64_t newCreatorId)
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    if (gameId == 0)
        co_return Error::InvalidParameters();
    if (gameId < 0)
        co_return co_await DeleteNewGame(gameId, deleteForAll ? 0 : newCreatorId);
    if (!deleteForAll) { // Friends play on, and some of their scores may be on this phone alone.
        auto const state = _state.Hold();
        auto const error = co_await _games.Sync.Send(gameId);
        if (!state.IsCurrent())
            co_return SessionErrors::Ended();
        if (error && Api::Connection::StatusOf(*error) == 0)
            co_return error;
    }
    auto request = APIRequest::Delete((deleteForAll ? "game/" : "user/me/game/") + std::to_string(gameId), 3);
    if (!deleteForAll)
        request.SetQuery("newCreatorId", newCreatorId);
    if (auto const joinCode = _games.JoinCodes.GetJoinCode(gameId); !joinCode.empty())
        request.SetQuery("joinCode", joinCode);

    co_return co_await Remove(std::move(request), gameId, /*onlyRoundId=*/0);
}

Task<ErrorPtr> UserGameAPI::DeleteNewGame(int64_t gameId, int64_t newCreatorId)
{
    if (newCreatorId != 0) { // Whoever takes it over must get it first.
        auto const sender = _games.Sync.Find(std::to_string(gameId), GameSession::GameIdType::Event);
        auto const error = sender ? co_await sender->Send(GameSession::HoldBack::Never) : Error::InvalidGame();
        if (error || sender->GetGame()->Id() < 1)
            co_return error ? error : Error::InvalidGame();
        co_return co_await DeleteGame(sender->GetGame()->Id(), /*deleteForAll=*/false, newCreatorId);
    }
    GiveUp(gameId);
    co_return nullptr;
}

// Nobody can tell whether a request that got no answer has arrived. So the server hears of the deletion in any case.
void UserGameAPI::GiveUp(int64_t gameId)
{
    auto deleted = _appData.Get<std::vector<int64_t>>(DeletionsKey());
    deleted.push_back(gameId);
    _appData.Set(DeletionsKey(), std::move(deleted));
    RemoveEvent(gameId);
    TaskUtils::Forget(SendDeletions());
}

Task<> UserGameAPI::SendDeletions()
{
    if (!_session.Data().IsValid())
        co_return;
    auto const state = _state.Hold();
    auto const key = DeletionsKey();
    for (int64_t const gameId : _appData.Get<std::vector<int64_t>>(key)) {
        auto const error = co_await APIRequest::Delete(Format::Text("game/{0}", gameId), 3).DoError();
        if (!state.IsCurrent() || (error && !Api::Connection::IsRefused(*error)))
            co_return;
        auto rest = _appData.Get<std::vector<int64_t>>(key);
        std::erase(rest, gameId);
        _appData.Set(key, std::move(rest));
        Happenings::Report(Happening::Round);
    }
}

std::string UserGameAPI::DeletionsKey() const
{
    return Storage::AppData::OwnedKey(_session.Data().UserId, EnumText(APIRequest::GetServer()) + "/DeletedGames");
}

Task<ErrorPtr> UserGameAPI::HideRound(int64_t gameId, int64_t roundId)
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    if (gameId < 1 || roundId < 1)
        co_return Error::InvalidParameters();
    co_return co_await Remove(APIRequest::Delete(Format::Text("user/me/round/{0}", roundId), 2), gameId, roundId);
}

// A game that is gone already counts as removed. A round that is gone is no failure for the server, so a 404 there means
// that it doesn't know the call.
Task<ErrorPtr> UserGameAPI::Remove(Api::RequestWrapper request, int64_t eventId, int64_t onlyRoundId)
{
    auto const state = _state.Hold();
    auto const error = co_await request.DoError();
    if (error && (onlyRoundId != 0 || !Api::Connection::IsMissing(*error)))
        co_return error;
    if (state.IsCurrent())
        RemoveEvent(eventId, onlyRoundId);
    co_return nullptr;
}

void UserGameAPI::RemoveEvent(int64_t eventId, int64_t onlyRoundId)
{
    std::set<int64_t> removed;
    if (onlyRoundId == 0)
        _games.Sync.Forget(eventId);
    else if (auto const copy = _games.Sync.FindCopy(std::to_string(onlyRoundId), GameSession::GameIdType::Round))
        _games.LocalEventStore.RemoveCopy(copy->Id()); // The other rounds of an event are still played.
    auto const userId = _session.Data().UserId;
    auto rounds = OngoingRoundsNoFetch(userId);
    if (rounds) {
        std::erase_if(*rounds, [&](LegacyRoundPtr const& round) {
            bool const belongs = round && (round->EventId == eventId || round->Parent.EventId == eventId)
                && (onlyRoundId == 0 || round->RoundId == onlyRoundId);
            if (belongs)
                removed.insert(round->EventId);
            return belongs || !round;
        });
        _state->Ongoing.Put(OngoingEndpoint(userId), std::move(rounds));
    }
    if (removed.empty() && onlyRoundId == 0)
        removed.insert(eventId); // The device alone knew of it.
    for (auto const gameId : removed)
        OnEventRemoved(gameId);
    Happenings::Report(Happening::Round);
}

void UserGameAPI::Clear() { _state->Ongoing.FullClear(); }

}
