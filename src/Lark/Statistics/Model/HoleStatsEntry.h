#pragma once

#include <array>
#include <cstddef>

#include "Lark/Game/Model/HoleScore.h"

namespace Lark::Statistics {

// What is asked for besides the tee shot and the putts.
struct CollectedStats {
    bool PuttLength = false;
    bool GreenMiss = false;
    bool Penalties = false; // With chips and sand shots.
};

// In the order in which they give way when the strokes don't suffice.
enum class StatCount { Sands, Chips, Putts, Penalties };

// The statistics of one hole while they are entered. It keeps the counts within the hole's strokes.
class HoleStatsEntry {
public:
    HoleStatsEntry() = default;
    HoleStatsEntry(Game::HoleScore const& score, int par, CollectedStats collected);

    Game::FairwayHitType Fairway = Game::FairwayHitType::NotEntered;
    Game::GreenHitType GreenMiss = Game::GreenHitType::NotEntered;
    int FirstPuttLength = 0; // The range, from 1.
    bool UpAndDown = false; // A change of any count works these two out again.
    bool SandSave = false;

    int Strokes() const { return _score.Strokes; }
    int Count(StatCount kind) const { return _counts[size_t(kind)]; }
    bool CanIncrease(StatCount kind) const { return StrokesLeft(kind) > 0; }
    void Increase(StatCount kind);
    void Decrease(StatCount kind);

    CollectedStats const& Collected() const { return _collected; }
    bool HasFairway() const { return _par != 3; }
    bool HasHitGreen() const { return _score.Strokes - Count(StatCount::Putts) <= _par - 2; }
    bool HasOnlyPutts() const { return Count(StatCount::Putts) == _score.Strokes; }

    Game::HoleScore ToScore() const;

private:
    int& At(StatCount kind) { return _counts[size_t(kind)]; }
    int StrokesLeft(StatCount kind) const;
    bool IsSavedWith(StatCount shots) const;
    void Recount();

    Game::HoleScore _score;
    int _par = 0;
    CollectedStats _collected;
    std::array<int, 4> _counts{};
};

}
