/*
 * Keeps one sender for each game that is current or still has something to send, and writes what
 * is unsent to the local store. A game enters through Resume, SetCurrent or Hold, and leaves
 * through Drop once nothing needs it. The senders report back through the private Owner methods,
 * which save first and then pass the news of the current game on to the listeners. Those reports
 * may drop senders, so loops that send or drop walk a copy of the list. Between calls, _current is
 * null or one of _senders.
 */
#include "Lark/GameSession/Services/GameSync.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/GameSession/Services/GameEventLocalStore.h"
#include "Lark/Storage/Drafts.h"

namespace Lark::GameSession {

using Game::GameEventPtr;
namespace Drafts = Storage::Drafts;

namespace {

// The predicate gets the game, not the sender. The first match wins, and null means that there was
// none.
template<typename Predicate>
GameSenderPtr FindSender(std::vector<GameSenderPtr> const& senders, Predicate const& isWanted)
{
    auto const found = std::ranges::find_if(senders, [&](auto const& sender) { return isWanted(*sender->GetGame()); });
    return found == senders.end() ? nullptr : *found;
}

// Codes match in any case, so "ab12" finds "AB12". A round id finds the game that contains the
// round.
bool HasId(Game::GameEvent const& game, std::string const& id, GameIdType type)
{
    if (type == GameIdType::Code) // A round of an event has the codes of the event, which they open.
        return game.Parent.Id == 0
            && (Text::ToUpper(game.GameCode) == Text::ToUpper(id) || Text::ToUpper(game.ViewCode) == Text::ToUpper(id));
    auto const number = StringExtensions::AsLong(id);
    return type == GameIdType::Round ? game.GetRoundById(number) != nullptr : game.Id() == number;
}

// Or a round of that event.
bool IsOf(Game::GameEvent const& game, int64_t gameId) { return game.Id() == gameId || game.Parent.Id == gameId; }

// A new round of a tournament gets its group at the end of its set-up. That has ended with Lark.
bool RemoveUnfinishedRounds(Game::GameEvent& game)
{
    // The rounds are collected first, so that no loop is walking game.Rounds while DeleteRound
    // works on the game.
    std::vector<Game::EventRoundPtr> unfinished;
    // Both conditions count: round -3 without a group goes, while -3 with a group and 57 without
    // one stay.
    std::ranges::copy_if(game.Rounds, std::back_inserter(unfinished),
        [&](auto const& round) { return round->Id() < 0 && game.GetGroups(round->Id()).empty(); });
    for (auto const& round : unfinished)
        game.DeleteRound(round);
    return !unfinished.empty();
}

// Takes the tasks by value, as the caller's list is gone before the last answer comes. Errors are
// dropped, since each sender deals with its own.
Task<> WaitForAll(std::vector<Task<ErrorPtr>> tasks)
{
    for (auto const& task : tasks)
        co_await task;
}

// A rejection is an answer too, so it is passed over. For a rejection, then a lost connection,
// then a success, it returns the lost connection and doesn't wait for the third.
Task<ErrorPtr> WaitForAnswers(std::vector<Task<ErrorPtr>> tasks)
{
    for (auto const& task : tasks) {
        auto const error = co_await task;
        if (error && !IsRejection(error))
            co_return error;
    }
    co_return nullptr;
}

}

void GameSync::Resume()
{
    // The copy lets the loop save and drop games while it walks the list.
    for (auto const& local : std::vector(_store.GetLocalGames())) {
        auto& game = *local->Game;
        // Compares the objects, not the ids: only the very game that a page still holds is
        // skipped.
        if (FindSender(_senders, [&](auto const& held) { return &held == &game; }))
            continue; // A page that the user comes back to may still set it up.
        if (Game::TournamentUtils::IsUserTournament(&game) && RemoveUnfinishedRounds(game))
            _store.Save(local);
        auto const sender = Add(local);
        // Drop needs a sender, so an abandoned set-up is added first, only to be closed and taken
        // out of the store at once.
        if (!game.IsConfigured())
            Drop(sender);
    }
}

void GameSync::Close()
{
    // The list is emptied before the first sender closes, so anything that a Close sets off finds
    // no senders here.
    for (auto const& sender : std::exchange(_senders, {}))
        sender->Close();
    _current = nullptr;
    _entries = {}; // The next golfer's are others.
}

void GameSync::Forget(int64_t gameId)
{
    for (auto const& sender : std::vector(_senders)) {
        if (!IsOf(*sender->GetGame(), gameId))
            continue;
        // Drop doesn't touch _current, which would otherwise go on pointing to a closed sender.
        if (sender == _current)
            _current = nullptr;
        Drop(sender);
    }
    for (auto const& copy : std::vector(_store.GetCopies())) {
        if (IsOf(*copy->Game, gameId))
            _store.RemoveCopy(copy->Game->Id());
    }
}

GameEventPtr GameSync::SetCurrent(GameEventPtr const& game)
{
    // The same game as another object, for example one that was loaded again.
    auto const other =
        FindSender(_senders, [&](auto const& held) { return held.Id() == game->Id() && &held != &*game; });
    // The held object makes way for the new one only if it has nothing to lose: no marks, no
    // request under way and no limiter. Otherwise Hold finds it below, and the caller gets it
    // instead of `game`. So if game 42 is held with unsent scores, opening a fresh 42 returns the
    // held one.
    if (other && !other->Local()->HasMarks() && !other->IsBusy() && !other->IsLimited())
        Drop(other);
    // The id 0 stands for the empty game, which gets no sender.
    auto const former = std::exchange(_current, game->Id() == 0 ? nullptr : Hold(game));
    if (_current && !_store.Contains(_current->Local())) {
        // Only a new game without entries is counted here, and before Save, so that the stored
        // game has the count.
        if (_current->GetGame()->Entries.empty() && _current->GetGame()->Id() < 0)
            CountEntry(*_current->GetGame());
        Save(*_current); // A game that was made here is unsent from the start.
    }
    // Nobody waits for this, so that changing games doesn't depend on the network.
    if (former && former != _current)
        TaskUtils::Forget(former->Send());
    return _current ? _current->GetGame() : game;
}

// A new sender isn't in the store yet. Unless it becomes current, busy, limited or saved, the next
// OnIdle drops it, so it shouldn't be kept for later.
GameSenderPtr GameSync::Hold(GameEventPtr const& game)
{
    auto const held = FindSender(_senders, [&](auto const& other) { return other.Id() == game->Id(); });
    return held ? held : Add(std::make_shared<LocalGame>(LocalGame{.Game = game}));
}

GameSenderPtr GameSync::Find(std::string const& id, GameIdType type) const
{
    return FindSender(_senders, [&](Game::GameEvent const& game) { return HasId(game, id, type); });
}

GameEventPtr GameSync::FindCopy(std::string const& id, GameIdType type) const
{
    auto const& copies = _store.GetCopies();
    auto const found =
        std::ranges::find_if(copies, [&](LocalGamePtr const& copy) { return HasId(*copy->Game, id, type); });
    return found == copies.end() ? nullptr : (*found)->Game;
}

Task<> GameSync::SendAll()
{
    std::vector<Task<ErrorPtr>> sending;
    for (auto const& sender : std::vector(_senders))
        sending.push_back(sender->Send());
    return WaitForAll(std::move(sending));
}

Task<ErrorPtr> GameSync::Send(int64_t gameId)
{
    std::vector<Task<ErrorPtr>> sending;
    for (auto const& sender : std::vector(_senders)) {
        if (IsOf(*sender->GetGame(), gameId))
            sending.push_back(sender->Send(HoldBack::ForSetUp));
    }
    return WaitForAnswers(std::move(sending));
}

Task<ErrorPtr> GameSync::SendNewGames()
{
    std::vector<Task<ErrorPtr>> sending;
    for (auto const& sender : std::vector(_senders)) {
        if (sender->GetGame()->Id() < 0)
            sending.push_back(sender->Send());
    }
    return WaitForAnswers(std::move(sending));
}

void GameSync::Save(GameSender const& sender) { _store.Save(sender.Local()); }

void GameSync::SaveResults(GameSender const& sender)
{
    _store.Save(sender.Local(), GameEventLocalStore::Change::OnlyResults);
}

void GameSync::OnResultsAnswered(GameSender& sender, bool haveValuesChanged)
{
    // Saved for any game and before the listeners run, so that they find the store up to date.
    SaveResults(sender);
    if (IsCurrent(sender))
        OnResultsMerged(haveValuesChanged);
}

void GameSync::OnGameAnswered(GameSender& sender, FormerIds const& formerIds)
{
    Save(sender);
    bool const isCurrent = IsCurrent(sender);
    auto const& game = *sender.GetGame();
    // Drafts are filed under the round's id. When round -3 becomes 812, they move to the place of
    // 812, or the pages of the round would no longer find them. Rounds that had a real id already
    // keep theirs.
    for (int64_t const roundId : formerIds.Rounds()) {
        if (roundId < 0)
            Drafts::Rename(Drafts::PlaceOfRound(roundId), Drafts::PlaceOfRound(formerIds.FindRound(game, roundId)));
    }

    // The game may have been opened by its real id before this object learnt it. The server has all of this one now.
    auto const twin =
        FindSender(_senders, [&](auto const& other) { return &other != &game && other.Id() == game.Id(); });
    // One game must not have two senders. This one goes, the twin takes its place as the current
    // game if need be, and the refresh brings the twin what was sent from here.
    if (twin) {
        Drop(sender.shared_from_this());
        if (isCurrent)
            _current = twin;
        TaskUtils::Forget(twin->Refresh());
    }
    // The copied pointer keeps the game alive during the event, even if a listener changes the
    // current game.
    if (isCurrent)
        OnGameTakenOver(GameEventPtr(_current->GetGame()), formerIds);
}

void GameSync::OnIdle()
{
    for (auto const& sender : std::vector(_senders)) {
        // A game stays while it is current, busy, limited or in the store, which means unsent. The
        // others have no more use for a sender.
        if (sender != _current && !sender->IsBusy() && !sender->IsLimited() && !_store.Contains(sender->Local()))
            Drop(sender);
    }
}

GameSenderPtr GameSync::Add(LocalGamePtr local)
{
    // Owner is a private base, so the conversion has to be made inside this class; make_shared
    // couldn't do it.
    Owner& owner = *this;
    return _senders.emplace_back(std::make_shared<GameSender>(std::move(local), _api, owner));
}

// Takes the pointer by value, so that the sender lives until it is out of the list, even if the
// list held the last reference. A caller that drops the current sender has to replace _current
// itself.
void GameSync::Drop(GameSenderPtr sender)
{
    sender->Close();
    _store.Remove(sender->Local());
    std::erase(_senders, sender);
}

}
