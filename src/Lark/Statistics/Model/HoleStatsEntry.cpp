/*
 * Lets a golfer edit one hole's counts without exceeding its strokes. The constructor loads a
 * score, Increase and Decrease change a count and let Recount trim what no longer fits, and
 * ToScore merges the result into a copy of the original score.
 */
#include "Lark/Statistics/Model/HoleStatsEntry.h"

#include <algorithm>
#include <optional>

namespace Lark::Statistics {

using enum StatCount;

HoleStatsEntry::HoleStatsEntry(Game::HoleScore const& score, int par, CollectedStats collected)
    : _score(score), _par(par), _collected(collected)
{
    if (HasFairway())
        Fairway = score.InitialStroke;
    GreenMiss = score.GreenHit;
    FirstPuttLength = std::max(score.FirstPuttLength, 0);
    if (collected.Penalties) {
        At(Sands) = std::max(score.Sands, 0);
        At(Chips) = std::max(score.Chips, 0);
        At(Penalties) = std::max(score.Penalties, 0);
    }
    int const usualPutts = score.Strokes < par ? 1 : 2;
    // A negative count means not entered, and a usual one is taken: a par 4 in 5 gives 2 putts, in
    // 3 it gives 1. The penalties have to be set by now, as they are taken off the strokes.
    At(Putts) = score.Putts >= 0 ? score.Putts : std::clamp(score.Strokes - Count(Penalties), 0, usualPutts);
    Recount();
    // This has to follow Recount, which would overwrite the stored answers.
    UpAndDown = score.UpAndDown.value_or(UpAndDown);
    SandSave = score.BunkerSave.value_or(SandSave);
}

void HoleStatsEntry::Increase(StatCount kind)
{
    if (CanIncrease(kind))
        ++At(kind);
    Recount();
}

void HoleStatsEntry::Decrease(StatCount kind)
{
    if (Count(kind) > 0)
        --At(kind);
    Recount();
}

// The room for more of a kind, negative when there are too many. For penalties, 5 strokes with 1
// chip and 2 putts allow (5 - 1) / 2 = 2; a fourth short shot cuts that to 1.
int HoleStatsEntry::StrokesLeft(StatCount kind) const
{
    int const strokes = _score.Strokes;
    int const shortGame = Count(Sands) + Count(Chips) + Count(Putts);
    if (kind != Penalties)
        return strokes - shortGame - Count(Penalties);
    // Each penalty follows a shot, and the ball has to be holed after the last one.
    return (strokes - 1) / 2 - Count(Penalties) - std::max(shortGame - (strokes / 2 + 1), 0);
}

// In the hole with two strokes at most, the first being one of these shots.
bool HoleStatsEntry::IsSavedWith(StatCount shots) const { return Count(shots) > 0 && Count(shots) + Count(Putts) <= 2; }

void HoleStatsEntry::Recount()
{
    // Each kind gives up only the excess that those before it have left: 4 strokes with 1 sand
    // shot, 1 chip and 3 putts lose the sand shot alone.
    for (auto const kind : {Sands, Chips, Putts, Penalties})
        At(kind) = std::max(Count(kind) + std::min(StrokesLeft(kind), 0), 0);
    if (Count(Putts) == 0)
        FirstPuttLength = 0;
    UpAndDown = IsSavedWith(Chips);
    SandSave = IsSavedWith(Sands);
}

Game::HoleScore HoleStatsEntry::ToScore() const
{
    auto score = _score;
    // A golfer who isn't asked for a count, such as a partner who corrects the score, leaves it as it is, unless it no
    // longer fits.
    int left = std::max(score.Strokes - Count(Putts), 0);
    auto const get = [&](StatCount kind, int stored) {
        // A negative stored count stays as it is and uses up no strokes.
        int const count = _collected.Penalties ? Count(kind) : std::min(stored, left);
        left -= std::max(count, 0);
        return count;
    };
    auto const isSaved = [&](int shots, bool saved) {
        return shots > 0 ? std::optional(_collected.Penalties ? saved : shots + Count(Putts) <= 2) : std::nullopt;
    };
    score.InitialStroke = Fairway;
    score.Putts = Count(Putts);
    score.FirstPuttLength = FirstPuttLength;
    // For stored counts the order matters, as each takes from what is left: with 3 strokes left, 2
    // chips and 2 sand shots become 2 and 1.
    score.Chips = get(Chips, score.Chips);
    score.Sands = get(Sands, score.Sands);
    score.Penalties = get(Penalties, score.Penalties);
    score.UpAndDown = isSaved(score.Chips, UpAndDown);
    score.BunkerSave = isSaved(score.Sands, SandSave);
    // Strokes and putts decide on a hit. If they rule it out, a stored Hit is dropped, but a
    // direction is kept.
    if (HasHitGreen())
        score.GreenHit = Game::GreenHitType::Hit;
    else
        score.GreenHit = GreenMiss == Game::GreenHitType::Hit ? Game::GreenHitType::NotEntered : GreenMiss;
    return score;
}

}
