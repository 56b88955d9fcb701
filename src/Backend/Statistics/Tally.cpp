#include "Backend/Statistics/Tally.h"

#include <algorithm>

#include "Figures/HoleTally.h"

namespace Lark::Backend {

JsonObject Tally::OfRounds(Rounds rounds)
{
    int holesPerRound = 1;
    for (PlayedRound const& round : rounds)
        holesPerRound = std::max(holesPerRound, round.Holes.empty() ? 0 : round.HoleCount);

    Figures::HoleTally tally(holesPerRound);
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
        if (round.LongestDrive > (longestDrive ? longestDrive->LongestDrive : 0))
            longestDrive = &round;
        if (round.HoleCount != holesPerRound || !round.IsComplete())
            continue;
        tally.AddScore(round.RoundId, round.Strokes(), round.ToPar());
        timeOfTimed += round.Duration;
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

JsonObject Tally::OfHole(Rounds rounds, int holeNumber)
{
    Figures::HoleTally tally(/*holesPerRound=*/1);
    for (PlayedRound const& round : rounds) {
        auto const hole = std::ranges::find(round.Holes, holeNumber, &PlayedHole::Number);
        if (hole == round.Holes.end() || hole->Strokes == NotEntered)
            continue;
        tally.AddRound();
        tally.AddHole(*hole);
        if (hole->HasResult())
            tally.AddScore(round.RoundId, hole->Strokes, hole->ToPar());
    }
    return tally.Show();
}

}
