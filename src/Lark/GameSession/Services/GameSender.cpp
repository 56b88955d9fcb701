#include "Lark/GameSession/Services/GameSender.h"

#include <algorithm>
#include <utility>

#include "Core/MainLoop.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Connection.h"
#include "Lark/Base/Happenings.h"
#include "Lark/Base/SessionErrors.h"
#include "Lark/Game/Model/Operations/HoleLookups.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/Seating.h"
#include "Lark/GameSession/Services/GameAPI.h"

namespace Lark::GameSession {

using Api::Connection::IsForbidden;
using Api::Connection::IsMissing;
using Game::GameEventPtr;

namespace {

bool HasUnsentResults(Game::GameEvent const& game)
{
    return std::ranges::any_of(game.PlayedHoles, &Game::HoleScore::IsDirty)
        || std::ranges::any_of(game.ContestResults, &Game::ContestResult::IsDirty);
}

// Then the player stays in it, whatever the golfer decides.
bool HasPlayedInTournament(Game::GameEvent const& game, int64_t userId)
{
    return std::ranges::any_of(game.Groups,
        [&](Game::RoundGroupPtr const& group) { return Game::PlayedGroups::KeepsPlace(game, *group, userId); });
}

}

bool IsRejection(ErrorPtr const& error) { return error && Api::Connection::IsRefused(*error); }

// ---- Changes ----

void GameSender::OnResultsChanged()
{
    if (_local->HasResultsWithNegativeIds()) {
        MarkEdited();
        _owner.Save(*this);
    } else {
        _owner.CountEntry(*GetGame());
        _owner.SaveResults(*this);
    }
    TaskUtils::Forget(SendNextFrame(NextFrame::Sends));
}

void GameSender::OnEdited()
{
    MarkEdited();
    if (_nextFrame != NextFrame::SavesAndSends)
        _owner.Save(*this);
    TaskUtils::Forget(SendNextFrame(NextFrame::SavesAndSends));
}

void GameSender::OnLimitersEnded()
{
    if (!_isClosed && !_owner.IsCurrent(*this))
        TaskUtils::Forget(SendNextFrame(NextFrame::SavesAndSends));
}

void GameSender::Close()
{
    if (!std::exchange(_isClosed, true) && _nextFrame == NextFrame::SavesAndSends)
        _owner.Save(*this);
}

void GameSender::MarkEdited()
{
    _local->HasUnsyncedData = true;
    ++_editCount;
    _owner.CountEntry(*GetGame());
}

Task<> GameSender::SendNextFrame(NextFrame step)
{
    _run.IsAskedAnew = true;
    if (std::exchange(_nextFrame, std::max(_nextFrame, step)) != NextFrame::Idle)
        co_return;
    auto const self = shared_from_this();
    co_await MainLoop::NextFrame();
    if (std::exchange(_nextFrame, NextFrame::Idle) == NextFrame::SavesAndSends && !_isClosed)
        _owner.Save(*this);
    TaskUtils::Forget(Send());
}

// ---- The order of requests ----

Task<ErrorPtr> GameSender::Send(HoldBack holdBack)
{
    _run.HoldBack = std::max(_run.HoldBack, holdBack);
    _run.IsAskedAnew = true;
    if (_run.Outcome)
        return _run.Outcome->GetTask();
    auto const outcome = _run.Outcome.emplace().GetTask();
    TaskUtils::Forget(SendAll());
    return outcome;
}

Task<ErrorPtr> GameSender::SendWholeGame(HoldBack holdBack)
{
    MarkEdited();
    _owner.Save(*this);
    return Send(holdBack);
}

Task<ErrorPtr> GameSender::Refresh(HoldBack holdBack)
{
    _run.IsFetchWanted = true;
    return Send(holdBack);
}

Task<ErrorPtr> GameSender::RefreshHandicaps(std::optional<int64_t> userId, std::string handicap)
{
    auto const outcome = _run.HandicapRequests.emplace_back(HandicapRequest{userId, std::move(handicap), {}}).Outcome;
    TaskUtils::Forget(Send());
    return outcome.GetTask();
}

Task<> GameSender::SendAll()
{
    auto const self = shared_from_this(); // Keeps the sender for its requests, too.
    int const sessionNumber = SessionErrors::CurrentNumber();
    if (!_isClosed && _local->HasMarks() && GetGame()->Entries.empty()) {
        _owner.CountEntry(*GetGame()); // It was made without an event, or by an older version.
        _owner.Save(*this);
    }
    ErrorPtr error;
    while (!_isClosed && (!error || _run.IsAskedAnew)) {
        _run.IsAskedAnew = false;
        auto const request = StartNextRequest();
        if (!request)
            break;
        bool const wasUnsent = _local->HasMarks();
        try {
            error = co_await *request;
            if (wasUnsent && !error && !_isClosed)
                Happenings::Report(Happening::Round);
        } catch (TaskCancelled const&) {
            throw; // The application ends.
        } catch (...) {
            error = Error::Capture(ErrorCode::Game); // A screen's listener has thrown. The game must stay sendable.
        }
        if (error)
            error->DebugLog("GameManager::OnSyncFailed: ");
    }

    auto const run = std::exchange(_run, {});
    if (run.RefusedWith)
        error = run.RefusedWith;
    if (_isClosed)
        error =
            SessionErrors::Mark(Error::InvalidSession(), sessionNumber); // The golfer has removed the game, or gone.
    else
        _owner.OnIdle();
    for (auto const& unsent : run.HandicapRequests)
        unsent.Outcome.SetValue(error);
    run.Outcome->SetValue(error);
}

std::optional<Task<ErrorPtr>> GameSender::StartNextRequest()
{
    bool const isOnServer = GetGame()->Id() > 0;
    if (_refusal)
        return FetchAfterRefusal();
    if (isOnServer && !std::exchange(_run.AreEditsFirst, false)) {
        if (auto scores = _local->GetScoresToSend(); !scores.empty())
            return SendScores(std::move(scores));
        if (auto results = _local->GetContestResultsToSend(); !results.empty())
            return SendContestResults(std::move(results));
        if (!_local->GroupsToClose.empty())
            return CloseGroup(_local->GroupsToClose.front());
    }
    if (AreEditsDue())
        return SendGame();
    if (!_run.HandicapRequests.empty()) {
        auto request = std::move(_run.HandicapRequests.front());
        _run.HandicapRequests.pop_front();
        return SendHandicapRequest(std::move(request));
    }
    if (std::exchange(_run.IsFetchWanted, false) && isOnServer)
        return Fetch();
    return std::nullopt;
}

bool GameSender::AreEditsDue() const
{
    if (!_local->HasUnsentEdits())
        return false;
    if (_run.HoldBack == HoldBack::Never)
        return true;
    return GetGame()->IsConfigured() && (_run.HoldBack == HoldBack::ForSetUp || !IsLimited());
}

// ---- Requests ----

Task<ErrorPtr> GameSender::SendScores(Game::HoleScores sent)
{
    auto const since = _local->KnownChange;
    auto const answer = co_await _api.SyncHoles(GetGame(), sent, since);
    if (auto const error = CheckAnswer(EmptyResult(answer)))
        co_return OnResultsFailed(error, {.Scores = std::move(sent)});
    auto const scores = answer.Value() ? std::move(answer.Value()->PlayedHoles) : Game::HoleScores();
    if (answer.Value())
        _local->DropIgnored(sent, scores);
    auto const hasNewNumber = [&](Game::HoleScorePtr const& score) {
        auto const written = Game::HoleResultExtensions::FindResult(scores, *score);
        return written && written->Change > since;
    };
    if (!std::ranges::all_of(sent, hasNewNumber))
        _local->KnownChange = 0; // The server may go on from a backup: LiveResults compares all results.
    OnResultsAccepted(answer, Game::HoleScoreExtensions::Merge(GetGame()->PlayedHoles, scores, sent));
    co_return nullptr;
}

Task<ErrorPtr> GameSender::SendContestResults(Setup::ContestResults sent)
{
    auto const answer = co_await _api.SyncContestResults(GetGame(), sent);
    if (auto const error = CheckAnswer(answer))
        co_return OnResultsFailed(error, {.ContestResults = std::move(sent)});
    OnResultsAccepted(answer, Setup::ContestResultExtensions::Merge(GetGame()->ContestResults, answer.Value(), sent));
    co_return nullptr;
}

Task<ErrorPtr> GameSender::CloseGroup(int64_t groupId)
{
    auto const group = GetGame()->GetGroupById(groupId);
    ErrorPtr answer;
    if (group)
        answer = co_await _api.CloseGroupInRound(GetGame(), group->RoundId(), groupId);
    auto const error = CheckAnswer(EmptyResult(answer));
    // Asking again for what can't be done would keep the whole game back for ever.
    if (!error || IsForbidden(*error) || IsMissing(*error)) {
        std::erase(_local->GroupsToClose, groupId);
        _owner.Save(*this);
    }
    co_return error ? OnSyncFailed(error, {}) : error;
}

Task<ErrorPtr> GameSender::SendGame()
{
    auto const editCount = _editCount;
    auto const answer = co_await _api.Sync(GetGame());
    if (!_isClosed && !answer.HasError() && !answer.Value() && !GetGame()->HasNegativeIds()) {
        // Accepted, without the game in return.
        _local->HasUnsyncedData = editCount != _editCount;
        _local->RefusedPlayer = 0;
        _owner.Save(*this);
        co_return nullptr;
    }
    if (auto const error = CheckAnswer(answer)) {
        if (KeepsForRefusedPlayer(*error))
            co_return error;
        TellIfMissing(error);
        co_return OnSyncFailed(error, {.AreEditsRefused = true});
    }
    if (editCount != _editCount)
        co_return nullptr; // It is sent again, negative ids and all: the server remembers what it made of them.
    _run.HoldBack = HoldBack::ForLimitersAndSetUp;
    _run.IsFetchWanted &= _run.IsAskedAnew; // This answer serves whoever asked before it was sent.
    auto const former = Game::Seating::CountPlayersInGroups(*GetGame());
    TakeOver(answer.Value());
    if (!_isClosed && Game::Seating::SeatPlayers(*GetGame(), former)) { // Else another object holds the same game.
        MarkEdited();
        _owner.Save(*this);
    }
    co_return nullptr;
}

Task<ErrorPtr> GameSender::SendHandicapRequest(HandicapRequest request)
{
    auto const call = request.UserId ? _api.RefreshPlayerHandicap(GetGame(), *request.UserId, request.Handicap)
                                     : _api.RefreshHandicaps(GetGame());
    auto const answer = co_await call;
    auto const error = CheckAnswer(answer);
    if (!error && !_local->HasUnsentEdits()) {
        answer.Value()->ContestResults = GetGame()->ContestResults; // This call doesn't ask for them.
        std::erase_if(answer.Value()->ContestResults, [](auto const& result) { return result.IsDirty; });
        TakeOver(answer.Value());
    }
    auto const outcome = error ? OnSyncFailed(error, {}) : error;
    request.Outcome.SetValue(error);
    co_return outcome;
}

Task<ErrorPtr> GameSender::Fetch()
{
    auto const answer = co_await _api.LoadById(std::to_string(GetGame()->Id()), GameIdType::Event);
    auto const error = CheckAnswer(answer);
    if (error)
        TellIfMissing(error);
    if (error)
        _run.IsFetchWanted = _run.IsAskedAnew;
    else if (!_local->HasUnsentEdits())
        TakeOver(answer.Value());
    co_return error;
}

Task<ErrorPtr> GameSender::FetchAfterRefusal()
{
    auto const answer = co_await _api.LoadById(std::to_string(GetGame()->Id()), GameIdType::Event);
    if (auto const error = CheckAnswer(answer)) {
        if (IsRejection(error))
            _refusal.reset();
        if (!_isClosed && IsForbidden(*error) && _owner.IsCurrent(*this))
            _owner.OnShutOut();
        co_return error;
    }
    auto const refusal = *std::exchange(_refusal, std::nullopt);
    _local->DropRefused(refusal.Scores, *answer.Value());
    _local->DropRefused(refusal.ContestResults, *answer.Value());
    if (refusal.AreEditsRefused)
        _local->DropResultsOfStrangers(*answer.Value());
    if (refusal.AreEditsRefused || !_local->HasUnsentEdits())
        TakeOver(answer.Value());
    else
        _owner.OnResultsAnswered(*this, /*haveValuesChanged=*/true);
    co_return nullptr;
}

// ---- Answers ----

// Null if the answer is to be applied.
ErrorPtr GameSender::CheckAnswer(EmptyResult const& answer) const
{
    return _isClosed ? Error::InvalidSession() : answer.Error();
}

ErrorPtr GameSender::CheckAnswer(Result<GameEventPtr> const& answer) const
{
    if (auto const error = CheckAnswer(EmptyResult(answer)))
        return error;
    auto const& game = answer.Value();
    bool const isThisGame = game && game->Id() > 0 && (GetGame()->Id() < 0 || GetGame()->Id() == game->Id());
    return isThisGame && !game->HasNegativeIds() ? ErrorPtr() : Error::InvalidGame();
}

void GameSender::OnResultsAccepted(EmptyResult const& answer, bool haveValuesChanged)
{
    _run.IsFetchWanted |= answer.StatusCode() == GameHasChanged;
    _local->IsMissing = false;
    _owner.OnResultsAnswered(*this, haveValuesChanged);
}

// Like OnSyncFailed, it returns null if the sending goes on.
ErrorPtr GameSender::OnResultsFailed(ErrorPtr const& error, Refusal refusal)
{
    TellIfMissing(error);
    constexpr int BadRequest = 400;
    // The results may be those of a player whom only the unsent edits add to the game.
    if (Api::Connection::StatusOf(*error) == BadRequest && AreEditsDue()) {
        _run.AreEditsFirst = true;
        return nullptr;
    }
    return OnSyncFailed(error, std::move(refusal));
}

// A round that was played without a network isn't given up for one player: its golfer decides.
bool GameSender::KeepsForRefusedPlayer(Error const& error)
{
    if (_isClosed || !IsForbidden(error))
        return false;
    auto const userId = StringExtensions::AsLong(error.Actor);
    bool const isUndone = GetGame()->Id() > 0 && _owner.IsCurrent(*this) && _local->RefusedPlayer == 0
        && !HasUnsentResults(*GetGame()); // Nothing is lost but the attempt to add somebody.
    if (isUndone || !GetGame()->HasPlayer(userId) || HasPlayedInTournament(*GetGame(), userId))
        return false;
    if (std::exchange(_local->RefusedPlayer, userId) != userId) {
        _owner.Save(*this);
        _owner.TellOfRefusedPlayer(*this);
    }
    return true;
}

void GameSender::TellIfMissing(ErrorPtr const& error)
{
    if (_isClosed || !IsMissing(*error))
        return;
    if (_local->HasMarks() && !std::exchange(_local->IsMissing, true)) {
        _owner.Save(*this);
        Happenings::Report(Happening::Round); // The lists of ongoing rounds have it from now on.
    }
    if (_owner.IsCurrent(*this) && !std::exchange(_isMissingTold, true))
        _owner.OnRefused(error);
}

ErrorPtr GameSender::OnSyncFailed(ErrorPtr const& error, Refusal refusal)
{
    if (_isClosed || !IsForbidden(*error) || !_owner.IsCurrent(*this))
        return error;
    bool const isOnServer = GetGame()->Id() > 0;
    if (isOnServer) {
        _refusal = std::move(refusal);
        _run.RefusedWith = error;
    }
    _owner.OnRefused(error);
    return isOnServer ? ErrorPtr() : error;
}

void GameSender::TakeOver(GameEventPtr const& answer)
{
    FormerIds const formerIds(*GetGame());
    _local->TakeOver(std::move(*answer));
    _owner.OnGameAnswered(*this, formerIds);
}

}
