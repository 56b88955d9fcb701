#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Record.h"
#include "Lark/Api/Model/UserObject.h"

namespace Lark::GameSession {

// A ranking of golfers that the server has made and formatted.
struct Leaderboard {
    struct Entry {
        Api::UserObjectPtr User; // May be null.
        int Position = 0;
        std::string PositionString;
        float Score = 0;
        std::string ScoreString;

        static MemberTable const& Members();
    };

    // Of a community: "strokes", "girs", "putts", "fairwaycenters", "mostrounds". Of a challenge: "all", "friends".
    std::string Type;
    std::vector<Entry> Entries;

    void RemoveUser(int64_t userId);

    static MemberTable const& Members();
};

class LeaderboardList : public std::vector<Leaderboard> {
public:
    using vector::vector;

    std::vector<Leaderboard::Entry> const* GetEntriesByType(std::string_view type) const; // Null if there is none.
    void RemoveUser(int64_t userId, std::optional<std::string_view> type = {}); // From all of them without a type.
};

// Screens share the list with the cache.
using LeaderboardListPtr = std::shared_ptr<LeaderboardList>;

}
