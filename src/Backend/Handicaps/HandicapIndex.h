#pragma once

#include <optional>
#include <vector>

#include "Backend/Games/PlayedRounds.h"

// The arithmetic of the World Handicap System, without its caps and its allowance for the weather. Values have the usual
// sign here: a handicap of 18 is 18.
namespace Lark::Backend {

struct Assessment {
    int CourseHandicap = 0;
    int AdjustedScore = 0; // No hole counts more than a net double bogey.
    std::vector<int> Points; // Stableford, hole by hole.
    double Differential = 0; // Over 18 holes: nine are filled up with what is expected of the golfer.
};

// The round needs a rated tee. Its golfer has the same course handicap as on the card. A hole that wasn't played, whose
// Strokes are NotEntered, counts as a net par.
Assessment Assess(PlayedRound const& round, int parOfCourse, double index);

// Both take the differentials newest first. Of the last 20 the best 8 count, and fewer of a shorter list.
std::vector<bool> FindCounted(std::vector<double> const& differentials);
std::optional<double> CalculateIndex(std::vector<double> const& differentials); // None from fewer than three.

}
