#include "Lark/Results/Model/DeviceRoundStats.h"

#include <algorithm>
#include <array>

namespace Lark::Results {

using namespace Statistics;

namespace {

void Add(std::optional<int>& count, int amount = 1) { count = count.value_or(0) + amount; }

std::optional<float> Share(std::optional<int> part, int whole)
{
    return whole > 0 ? std::optional(float(part.value_or(0)) / float(whole)) : std::nullopt;
}

std::optional<int>& CountFor(StatsObject& stats, int strokes, int par)
{
    if (strokes == 0) // Picked up.
        return stats.NoResults;
    if (strokes == 1)
        return stats.HoleInOnes;
    std::array const byToPar{&stats.BetterThanEagles, &stats.Eagles, &stats.Birdies, &stats.Pars, &stats.Bogeys,
        &stats.DoubleBogeys, &stats.TripleBogeysOrWorse};
    return *byToPar[std::size_t(std::clamp(strokes - par, -3, 3) + 3)];
}

}

StatsObject CountRoundStats(Game::HoleScores const& scores, Courses::GameCourse const& course)
{
    StatsObject stats;
    std::optional<int> putts;
    int puttedHoles = 0;
    int greens = 0;
    for (auto const& score : Game::HoleScoreExtensions::IsPlayed(scores)) {
        Add(stats.HolesPlayed);
        Add(CountFor(stats, score->Strokes, course.GetHole(score->HoleNumber).Par));
        if (score->Putts >= 0) {
            Add(putts, score->Putts);
            ++puttedHoles;
        }
        if (score->Penalties >= 0)
            stats.PenaltiesPerRound = stats.PenaltiesPerRound.value_or(0) + float(score->Penalties);
        if (score->GreenHit != Game::GreenHitType::NotEntered) {
            Add(stats.GIRs, score->GreenHit == Game::GreenHitType::Hit);
            ++greens;
        }
    }
    stats.PuttsPerRound = putts;
    stats.PuttsPerHole = Share(putts, puttedHoles);
    stats.GIRRate = Share(stats.GIRs, greens);
    stats.FairwayHitRate = Share(Game::HoleScoreExtensions::FairwayStats(scores, Game::FairwayHitType::Fairway),
        Game::HoleScoreExtensions::FairwayHitsTotal(scores));
    return stats;
}

}
