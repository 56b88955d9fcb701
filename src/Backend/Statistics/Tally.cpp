/*
 * Feeds rounds into a HoleTally and turns its sums into a JSON record. FindScoredKind first picks
 * the rounds whose scores may be compared; Count then adds the holes and time of every begun
 * round, but the scores of that kind alone. OfHole goes its own way and treats a single hole as a
 * round of one.
 */
#include "Backend/Statistics/Tally.h"

#include <algorithm>

#include "Figures/HoleTally.h"

namespace Lark::Backend {

namespace {

JsonObject Count(Tally::Rounds rounds, Tally::ScoredKind scored, Figures::HoleTally tally)
{
    int64_t time = 0;
    int64_t timeOfTimed = 0;
    int timedRounds = 0;
    PlayedRound const* longestDrive = nullptr;
    for (PlayedRound const& round : rounds) {
        if (round.Holes.empty())
            continue;
        tally.AddRound();
        for (PlayedHole const& hole : round.Holes)
            tally.AddHole(hole);
        time += round.Duration;
        // Only a longer drive replaces the present one, so the first of equal drives stays, and a
        // drive of 0 is never named.
        if (round.LongestDrive > (longestDrive ? longestDrive->LongestDrive : 0))
            longestDrive = &round;
        // If 18 holes count, a finished round of nine has added its holes, time and drive by now,
        // but gives no score.
        if (round.HoleCount != scored.HoleCount || !round.IsComplete()
            || (round.IsOnShortCourse() && !scored.IsOnShortCourse))
            continue;
        tally.AddScore(round.RoundId, round.Strokes(), round.ToPar());
        timeOfTimed += round.Duration;
        // Rounds without a duration don't weigh down the average: 14400, 0 and 12600 seconds give
        // 27000 / 2 = 13500.
        timedRounds += round.Duration > 0;
    }

    JsonObject record = tally.Show();
    record["TimePlayed"] = time;
    if (timedRounds > 0)
        record["TimePlayedPerValidRound"] = timeOfTimed / timedRounds;
    if (longestDrive) {
        record["LongestDrive"] = longestDrive->LongestDrive;
        record["LongestDrive_RoundId"] = longestDrive->RoundId;
    }
    return record;
}

}

// An ordinary whole round goes before any on a short course: nine holes there and 18 on a short
// course give nine.
Tally::ScoredKind Tally::FindScoredKind(Rounds rounds)
{
    int whole = 0;
    int wholeOnShortCourse = 0;
    // Starts at 1, so the tally never gets a round of zero holes.
    int begun = 1;
    for (PlayedRound const& round : rounds) {
        if (round.Holes.empty())
            continue;
        begun = std::max(begun, round.HoleCount);
        if (int& longest = round.IsOnShortCourse() ? wholeOnShortCourse : whole; round.IsComplete())
            longest = std::max(longest, round.HoleCount);
    }
    if (whole > 0)
        return {whole};
    return wholeOnShortCourse > 0 ? ScoredKind{wholeOnShortCourse, true} : ScoredKind{begun};
}

JsonObject Tally::OfRounds(Rounds rounds)
{
    auto const scored = FindScoredKind(rounds);
    return Count(rounds, scored, Figures::HoleTally(scored.HoleCount));
}

JsonObject Tally::OfRound(Rounds round) { return Count(round, FindScoredKind(round), {}); }

JsonObject Tally::OfHole(Rounds rounds, int holeNumber)
{
    Figures::HoleTally tally(/*holesPerRound=*/1);
    for (PlayedRound const& round : rounds) {
        auto const hole = std::ranges::find(round.Holes, holeNumber, &PlayedHole::Number);
        if (hole == round.Holes.end() || hole->Strokes == NotEntered)
            continue;
        tally.AddRound();
        tally.AddHole(*hole);
        // Strokes without a result count the hole as played, but not its score.
        if (hole->HasResult())
            tally.AddScore(round.RoundId, hole->Strokes, hole->ToPar());
    }
    return tally.Show();
}

}
