#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Record.h"

// The standing of a Red-vs-Blue event, as the server computes it.
namespace Lark::GameSession {

// One side's points.
struct RvBScore {
    int64_t SuperTeamId = 0;
    double Score = 0;
    double ProjectedScore = 0; // If the matches in progress ended as they stand.

    // To the nearest half point: "2", "2½".
    std::string GetScoreString() const;
    std::string GetProjectedScoreString() const;

    static MemberTable const& Members();
};

// The scores of both sides, of a round or of the whole event.
struct RvBStanding {
    std::vector<RvBScore> Results;
    bool IsFinished = false;

    // The empty score if it is missing.
    RvBScore GetLeftResult() const { return Results.empty() ? RvBScore() : Results[0]; }
    RvBScore GetRightResult() const { return Results.size() < 2 ? RvBScore() : Results[1]; }

    static MemberTable const& Members();
};

struct RvBRoundResult : RvBStanding {
    int64_t RoundId = 0;

    bool IsValid() const { return Results.size() >= 2; }

    static MemberTable const& Members();
};

struct RvBSuperEventResults : RvBStanding {
    std::string SuperEventId;
    std::vector<RvBRoundResult> RoundResults;

    bool IsValid() const;
    bool IsStarted() const { return GetLeftResult().ProjectedScore != 0 || GetRightResult().ProjectedScore != 0; }
    RvBRoundResult GetRoundResult(int64_t roundId) const; // The empty one if it isn't listed.

    static MemberTable const& Members();
};

}
