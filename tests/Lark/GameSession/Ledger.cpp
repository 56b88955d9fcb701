/*
 * Reads a game into one number per cell and judges whether the server's numbers can follow from
 * what golfers entered. Add records each entry with the indexes of the earlier ones it replaces,
 * and FindFault later allows a cell the values of the entries that weren't replaced. So entries
 * have to be added in the order in which they were made, and must keep their positions afterwards.
 * ReadCells leaves out zeros, so an absent cell and one of 0 count as the same.
 */
#include "Lark/GameSession/Ledger.h"

#include <algorithm>

#include <fmt/format.h>
#include <fmt/ranges.h>

namespace Lark::Testing {

std::string NameOf(Game::Player const& player)
{
    return player.IsTemporary ? player.LastName : std::to_string(player.UserId);
}

std::string ToText(Cell const& cell)
{
    // Indexed by the number of the kind, so the order has to stay that of Cell::Kind.
    constexpr char const* kinds[] = {"score", "contest", "presence", "field"};
    return fmt::format("{} {}/{}", kinds[int(cell.Type)], cell.Player, cell.Number);
}

void SetField(Game::GameEvent& game, int field, int value)
{
    // The text fields carry their number as a length, which ReadCells counts back: 3 gives
    // "Saturday!!!". The start hole is moved by one, so 0 stands for hole 1.
    if (field == 0)
        game.SetName("Saturday" + std::string(size_t(value), '!'));
    else if (field == 1)
        game.SetPlayerLimit(value);
    else if (field == 2)
        game.SetNameDisplayMode(std::string(size_t(value), '?'));
    else
        game.Rounds.front()->SetStartHole(value + 1);
}

Cells ReadCells(Game::GameEvent const& game)
{
    using enum Cell::Kind;
    Cells cells{{{Field, "", 0}, int(std::ranges::count(game.Name(), '!'))}, {{Field, "", 1}, game.PlayerLimit()},
        {{Field, "", 2}, int(game.NameDisplayMode().size())}, {{Field, "", 3}, game.Rounds.front()->StartHole() - 1}};
    for (auto const& player : game.GetPlayers()) {
        auto const name = NameOf(*player);
        ++cells[{Presence, name}]; // 2 for a guest who was made twice.
        for (auto const& score : game.PlayedHoles) {
            if (score->UserId == player->UserId)
                cells[{Score, name, score->HoleNumber}] = score->Strokes;
        }
        for (auto const& result : game.ContestResults) {
            if (result.PlayerId == player->UserId && !result.IsDeleted)
                cells[{Contest, name, result.HoleNumber}] = int(result.Value);
        }
    }
    std::erase_if(cells, [](auto const& cell) { return cell.second == 0; });
    return cells;
}

// An entry replaces its author's earlier ones, and the one that its phone showed if that was confirmed.
void Ledger::Add(Entry entry)
{
    std::vector<size_t> mayBeShown;
    for (size_t i = 0; i < Entries.size(); ++i) {
        auto const& earlier = Entries[i];
        if (earlier.Cell != entry.Cell)
            continue;
        // For a split author, an entry made in the new game and one made outside it don't replace
        // each other by authorship.
        bool const isOtherObject = _splitAuthors.contains(entry.Author) && earlier.IsInNewGame != entry.IsInNewGame;
        if (earlier.Author == entry.Author && !isOtherObject)
            entry.Replaces.push_back(i);
        if (earlier.Value == entry.Shown)
            mayBeShown.push_back(i);
    }
    // A player comes only once, so whoever removes them has seen that.
    bool const isRemoval = entry.Cell.Type == Cell::Kind::Presence;
    // The shown value must point to exactly one entry. If two golfers had both entered 5 and the
    // phone showed 5, either could be meant, so neither is replaced on that ground.
    if (mayBeShown.size() == 1 && entry.Shown != 0 && (Entries[mayBeShown[0]].IsConfirmed || isRemoval))
        entry.Replaces.push_back(mayBeShown[0]);
    Entries.push_back(std::move(entry));
}

std::string Ledger::FindStranger(Cells const& server) const
{
    for (auto const& [cell, value] : server) {
        bool const isResult = cell.Type == Cell::Kind::Score || cell.Type == Cell::Kind::Contest;
        auto const isIt = [&](Entry const& entry) { return entry.Cell == cell && entry.Value == value; };
        if (isResult && std::ranges::none_of(Entries, isIt))
            return ToText(cell);
    }
    return {};
}

std::string Ledger::FindFault(Cells const& server) const
{
    std::set<size_t> replaced;
    // Cells with an entry that must have taken effect. An entry that was skipped above replaces
    // nothing either, but its own value can still be allowed below.
    std::set<Cell> certain;
    for (auto const& entry : Entries) {
        if (entry.IsExcused || (entry.IsForRoundInPlay && _hasEnded))
            continue;
        replaced.insert(entry.Replaces.begin(), entry.Replaces.end());
        certain.insert(entry.Cell);
    }
    // A server cell without any entry gets an empty set here, so that it is looked at too.
    std::map<Cell, std::set<int>> allowed;
    for (auto const& [cell, value] : server)
        allowed[cell];
    // A result from a backup replaces none that its golfer has entered since, but perhaps a partner's or a withdrawn one.
    auto const mayStand = [&](Entry const& entry) {
        return !entry.IsFromBackup || (entry.Cell.Type != Cell::Kind::Score && entry.Cell.Type != Cell::Kind::Contest)
            || std::ranges::any_of(Entries, [&](Entry const& other) {
                   return other.Cell == entry.Cell && (other.User != entry.User || other.Value == 0);
               });
    };
    for (size_t i = 0; i < Entries.size(); ++i) {
        auto& values = allowed[Entries[i].Cell];
        if (!replaced.contains(i) && mayStand(Entries[i]))
            values.insert(Entries[i].Value);
    }

    for (auto& [cell, values] : allowed) {
        bool const isResult = cell.Type == Cell::Kind::Score || cell.Type == Cell::Kind::Contest;
        Cell const presence{Cell::Kind::Presence, cell.Player};
        auto const isBack = [&](Entry const& entry) { return entry.IsFromBackup && entry.Cell == presence; };
        if (isResult && (!server.contains(presence) || std::ranges::any_of(Entries, isBack)))
            continue; // The player's presence is checked by itself.
        // If one author enters 4 and then 5, the 4 is replaced and the cell is certain, so only 5
        // passes. Had the 5 been excused, 4 would pass as well, but still not 0.
        if (!certain.contains(cell))
            values.insert(0);
        int const value = server.contains(cell) ? server.at(cell) : 0;
        if (!values.contains(value))
            return fmt::format("{} is {} on the server, and none of {}", ToText(cell), value, values);
    }
    return {};
}

}
