#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Record.h"

namespace Lark::Game {

enum class CompetitionStatus {
    UNELIGIBLE = 0,
    ELIGIBLE = 1, // May take part and has not chosen yet.
    JOINED = 2,
    UNJOINED = 3, // Was chosen and switched off again.
};

EnumNames const& NamesOf(CompetitionStatus);

struct CompetitionPlayer {
    int64_t UserId = 0;
    CompetitionStatus Status = CompetitionStatus::UNELIGIBLE;

    static MemberTable const& Members();
};

// The competition of a course in which a game takes part.
struct CompetitionConfig {
    int64_t Id = 0; // 0 for none.
    bool ForceHandicapRound = false;
    std::string CompetitionType; // "weekly"
    std::vector<CompetitionPlayer> Players;

    bool IsActive() const;
    CompetitionStatus GetStatus(int64_t userId) const;
    bool IsEligible(int64_t userId) const { return GetStatus(userId) != CompetitionStatus::UNELIGIBLE; }
    bool IsJoined(int64_t userId) const { return GetStatus(userId) == CompetitionStatus::JOINED; }
    bool HasEligiblePlayers() const;
    void SetPlayerStatus(int64_t userId, CompetitionStatus newStatus);
    void Clear() { *this = {}; }

    static MemberTable const& Members();
};

}
