#pragma once

#include <compare>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Testing {

// One thing in a game that golfers can set. It is named without ids, which change.
struct Cell {
    enum class Kind { Score, Contest, Presence, Field };

    Kind Type = Kind::Score;
    std::string Player; // See NameOf. Empty for a field.
    int Number = 0; // The hole, or which field.

    friend auto operator<=>(Cell const&, Cell const&) = default;
};

using Cells = std::map<Cell, int>; // What isn't listed is 0.

std::string NameOf(Game::Player const& player); // A user's id, or a guest's name.
std::string ToText(Cell const& cell);

// The game's fields that the phones edit, each phone one.
inline constexpr int FieldCount = 4;
void SetField(Game::GameEvent& game, int field, int value);

Cells ReadCells(Game::GameEvent const& game); // Without the results of removed players.

// Everything that golfers have entered in one game, and from that, what the server may hold in the end.
class Ledger {
public:
    struct Entry {
        Testing::Cell Cell;
        int Value = 0;
        int Shown = 0; // What the phone showed before.
        int64_t User = 0;
        int64_t Author = 0; // One user on one phone, with what it knows.
        bool IsInNewGame = false; // The game had no real id on that phone yet.
        bool NeedsWholeGame = false; // An edit, or a result that depends on an unsent one.
        bool IsConfirmed = false; // Its phone has nothing left to send for it.
        bool IsExcused = false; // The user was shown a refusal, so it may stand or not.
        bool IsForRoundInPlay = false; // It may come too late.
        bool IsFromBackup = false; // Unsent in a copy of the phone's folder, so it may come once more.
        std::vector<size_t> Replaces;
    };

    void Add(Entry entry);
    // For an author who has opened the game by its real id while it was still stored under its negative one. The two
    // objects act as two phones.
    void SplitAuthor(int64_t author) { _splitAuthors.insert(author); }

    void EndRound() { _hasEnded = true; }

    // A result that nobody has entered in this game, or an empty text.
    std::string FindStranger(Cells const& server) const;
    std::string FindFault(Cells const& server) const; // Empty if the server's game is one that the entries allow.

    std::vector<Entry> Entries;

private:
    std::set<int64_t> _splitAuthors;
    bool _hasEnded = false;
};

}
