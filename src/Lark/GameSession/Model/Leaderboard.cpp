/*
 * Looks up rankings by the text of their type, and takes a user out of one or all of them.
 */
#include "Lark/GameSession/Model/Leaderboard.h"

#include <algorithm>

#include "Core/MemberTable.h"

namespace Lark::GameSession {

void Leaderboard::RemoveUser(int64_t userId)
{
    // Entries without a user stay, and the positions of the remaining ones aren't renumbered.
    std::erase_if(Entries, [userId](Entry const& entry) { return entry.User && entry.User->UserId == userId; });
}

std::vector<Leaderboard::Entry> const* LeaderboardList::GetEntriesByType(std::string_view type) const
{
    auto const found = std::ranges::find(*this, type, &Leaderboard::Type);
    // This points into the list itself, so it holds only until the list or that leaderboard's
    // entries change.
    return found == end() ? nullptr : &found->Entries;
}

void LeaderboardList::RemoveUser(int64_t userId, std::optional<std::string_view> type)
{
    for (auto& leaderboard : *this) {
        // Without a type the loop runs through the whole list; with one it ends at the first
        // match.
        if (!type)
            leaderboard.RemoveUser(userId);
        else if (leaderboard.Type == *type)
            return leaderboard.RemoveUser(userId);
    }
}

MemberTable const& Leaderboard::Entry::Members()
{
    static auto const table = MemberTable::Of<Entry>({
        Field<&Entry::User>(),
        Field<&Entry::Position>(),
        Field<&Entry::PositionString>(),
        Field<&Entry::Score>(),
        Field<&Entry::ScoreString>(),
    });
    return table;
}

MemberTable const& Leaderboard::Members()
{
    static auto const table = MemberTable::Of<Leaderboard>({
        Field<&Leaderboard::Type>(),
        Field<&Leaderboard::Entries>(),
    });
    return table;
}

}
