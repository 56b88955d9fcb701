#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Lark/GameSession/Model/GameIdType.h"
#include "Lark/GameSession/Services/GameSender.h"

namespace Lark::GameSession {

class GameEventLocalStore;

// Holds the games that are current or unsent, each as one object with its own sender. A game goes on being sent when
// the user has left it.
class GameSync final : private GameSender::Owner {
public:
    GameSync(GameAPI& api, GameEventLocalStore& store) : _api(api), _store(store) {}
    ~GameSync() { Close(); }
    GameSync(GameSync const&) = delete;

    // For the current game only. The game in the second event is another object if it turns out to be held already.
    Event<bool> OnResultsMerged; // Whether any values have changed.
    Event<Game::GameEventPtr const&, FormerIds const&> OnGameTakenOver;
    Event<ErrorPtr const&> OnSyncRefused;
    Event<> OnGolferShutOut; // Follows it if the golfer may not even see the game any more.
    // For any game: the server takes it only without LocalGame::RefusedPlayer.
    Event<GameSenderPtr const&> OnPlayerRefused;

    // Takes up the games of the store, but drops abandoned set-ups.
    void Resume();
    // Forgets all games, which stay in the store. Answers that are under way are dropped.
    void Close();

    // Drops the game, or all games of an event, with everything unsent.
    void Forget(int64_t gameId);

    // Returns the game's object: the one that is held if it has unsent changes or awaits an answer, else `game`.
    Game::GameEventPtr SetCurrent(Game::GameEventPtr const& game);
    // The sender of the game with this id; a new one if there is none. Use it at once.
    GameSenderPtr Hold(Game::GameEventPtr const& game);
    GameSenderPtr Find(std::string const& id, GameIdType type) const; // Null if no such game is held.
    Game::GameEventPtr FindCopy(std::string const& id, GameIdType type) const; // The store's, if it is that game.

    Subscription AddLimiter() { return _current ? _current->AddLimiter() : Subscription(); } // Of the current game.

    Task<> SendAll();
    Task<ErrorPtr> Send(int64_t gameId); // Or all games of an event. Fails if one of them gets no answer.
    // Sends the games that were made here and have no real id yet. Fails if one of them gets no answer.
    Task<ErrorPtr> SendNewGames();

private:
    bool IsCurrent(GameSender const& sender) const override { return &sender == _current.get(); }
    void CountEntry(Game::GameEvent& game) override { _entries.CountNext(game.Entries); }
    void Save(GameSender const& sender) override;
    void SaveResults(GameSender const& sender) override;
    void OnResultsAnswered(GameSender& sender, bool haveValuesChanged) override;
    void OnGameAnswered(GameSender& sender, FormerIds const& formerIds) override;
    void TellOfRefusedPlayer(GameSender& sender) override { OnPlayerRefused(sender.shared_from_this()); }
    void OnRefused(ErrorPtr const& error) override { OnSyncRefused(error); }
    void OnShutOut() override { OnGolferShutOut(); }
    void OnIdle() override;

    GameSenderPtr Add(LocalGamePtr local);
    void Drop(GameSenderPtr sender);

    GameAPI& _api;
    GameEventLocalStore& _store;
    std::vector<GameSenderPtr> _senders;
    GameSenderPtr _current; // Null for the empty game.
    Game::EntryCounter _entries;
};

}
