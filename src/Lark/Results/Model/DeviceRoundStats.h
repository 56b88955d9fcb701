#pragma once

#include "Lark/Courses/Model/Course.h"
#include "Lark/Game/Model/HoleScore.h"
#include "Lark/Statistics/Model/StatsObject.h"

namespace Lark::Results {

// The main statistics of a round, counted from a golfer's scores: for when the server's can't be had.
Statistics::StatsObject CountRoundStats(Game::HoleScores const& scores, Courses::GameCourse const& course);

// Copies, with fairways and greens as the course's pars have them now.
Game::HoleScores WithShotsByPar(Game::HoleScores const& scores, Courses::GameCourse const& course);

}
