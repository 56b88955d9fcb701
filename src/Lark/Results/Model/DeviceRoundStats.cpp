#include "Lark/Results/Model/DeviceRoundStats.h"

#include "Core/Json.h"
#include "Figures/HoleTally.h"

namespace Lark::Results {

namespace {

Figures::PlayedHole ToPlayedHole(Game::HoleFigures const& score, int par)
{
    return {.Number = score.HoleNumber,
        .Par = par,
        .Strokes = score.Unplayed == Game::UnplayedHole::No ? score.Strokes : Figures::NotEntered,
        .Putts = score.Putts,
        .Chips = score.Chips,
        .Sands = score.Sands,
        .Penalties = score.Penalties,
        .FirstPuttLength = score.FirstPuttLength,
        .Tee = Figures::TeeShot(score.InitialStroke), // Both lists have the same order.
        .Green = Figures::GreenShot(score.GreenHit),
        .UpAndDown = score.UpAndDown,
        .BunkerSave = score.BunkerSave};
}

}

Statistics::StatsObject CountRoundStats(Game::HoleScores const& scores, Courses::GameCourse const& course)
{
    auto const played = Game::HoleScoreExtensions::IsPlayed(scores);
    Figures::HoleTally tally;
    tally.AddRound();
    for (auto const& score : played)
        tally.AddHole(ToPlayedHole(*score, course.GetHole(score->HoleNumber).Par));
    return Json::Read<Statistics::StatsObject>(boost::json::serialize(tally.Show())).Value();
}

Game::HoleScores WithShotsByPar(Game::HoleScores const& scores, Courses::GameCourse const& course)
{
    Game::HoleScores settled;
    for (auto const& score : scores) {
        auto const hole = ToPlayedHole(*score, course.GetHole(score->HoleNumber).Par).WithShotsByPar();
        auto& copy = *settled.emplace_back(std::make_shared<Game::HoleScore>(*score));
        copy.InitialStroke = Game::FairwayHitType(hole.Tee);
        copy.GreenHit = Game::GreenHitType(hole.Green);
    }
    return settled;
}

}
