#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "Lark/Base/ServerType.h"
#include "Lark/GameSession/Model/LocalGame.h"

namespace Lark::Storage {
class AppData;
}

namespace Lark::GameSession {

// Keeps on the device the games that the server doesn't fully have yet. They are kept apart for each user and server,
// and outlive a sign-out. Until then it also keeps copies of the games that the user is playing, for a course without a
// network.
class GameEventLocalStore {
public:
    enum class Change {
        Anything,
        OnlyResults, // Scores and contest results. Costs the same for every size of the field.
    };

    explicit GameEventLocalStore(Storage::AppData& appData) : _appData(appData) {}

    void Open(int64_t userId, ServerType server); // Reads that user's games.
    void Close(); // Until the next Open nothing is listed or written.
    bool IsOpen() const { return !_key.empty(); }
    bool IsOpenFor(int64_t userId, ServerType server) const;

    std::vector<LocalGamePtr> const& GetLocalGames() const { return _games; } // The last saved one comes last.
    bool Contains(LocalGamePtr const& game) const;

    // Stores the game if it has marks or is in play, and removes it otherwise. Entries are told apart by object, so a new
    // id takes the place of the old one in the same write. If the write fails, the next one repeats it.
    void Save(LocalGamePtr const& game, Change change = Change::Anything);
    void Remove(LocalGamePtr const& game);

    // The games that were saved without marks and have a round in play, the last one at the end.
    std::vector<LocalGamePtr> const& GetCopies() const { return _copies; }
    void RemoveCopy(int64_t gameId);
    // The user's first unfinished round that hasn't been left open for too long, and starts within a day. May be null.
    Game::EventRoundPtr FindRoundInPlay(Game::GameEvent const& game) const;

private:
    void Write(std::vector<LocalGamePtr> const& games);
    bool WriteResults(LocalGame const& game);
    void FreeRow(LocalGame& game);
    void RemoveGoneRows();
    std::string RowOf(int64_t row) const { return _key + "/" + std::to_string(row); }
    std::string ResultsRowOf(int64_t row) const { return _key + "Results/" + std::to_string(row); }

    Storage::AppData& _appData;
    int64_t _userId = 0;
    std::string _key; // Empty while closed.
    std::vector<LocalGamePtr> _games; // Each has a row of its own, so that damage reaches one only.
    std::vector<LocalGamePtr> _copies;
    std::map<int64_t, Game::HoleScores> _writtenScores; // What the game in a row has, while its results have another.
    std::vector<int64_t> _goneRows; // Still to be removed.
};

}
