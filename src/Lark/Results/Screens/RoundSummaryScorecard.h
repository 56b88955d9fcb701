#pragma once

#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Game/Model/HoleScore.h"
#include "Lark/Results/Screens/RoundSummaryScorecardBase.h"

namespace Lark::Results {

// A player's or team's card in a format of strokes or points, with the statistics that were entered:
// UI/Results/StrokeCard.
class RoundSummaryScorecard final : public RoundSummaryScorecardBase {
public:
    static MemberTable const& Members();

    // Without hole scores it has no rows of statistics.
    void Refresh(Game::Scorecard const& scorecard, Game::HoleScores const& scores, Courses::GameCourse const& course,
        int64_t userId);

    // Greens hit or missed. A ball picked up without statistics, as on shared holes of a match, says nothing about one.
    static int CountGreens(Game::HoleScores const& scores);

private:
    Handle<ScorecardCourseInfo> _scorecardCourseInfo;
};

}
