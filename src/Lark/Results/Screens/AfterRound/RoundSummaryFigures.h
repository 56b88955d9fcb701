#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Task.h"
#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Game/Model/HoleScore.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Lark/Statistics/Model/UserMilestone.h"

namespace Lark::Achievements {
class MotivationalEngine;
}

namespace Lark::Results {

// What the server adds to the summary of a round. Whatever has failed is null or empty.
struct RoundSummaryFigures {
    Statistics::StatsListPtr Round;
    Statistics::StatsListPtr Course;
    Statistics::StatsListPtr Overall;
    std::vector<Game::EclecticHole> Eclectic;
    Statistics::UserMilestonePtr Goal;

    static Task<RoundSummaryFigures> Fetch(int64_t userId, int64_t roundId, int64_t courseId);

    // A word to the signed-in user about the round, whose card may be missing.
    std::string GetGreeting(Achievements::MotivationalEngine& motivations, Game::Scorecard const* card, int64_t roundId,
        bool fullRound) const;
};

}
