#include "Backend/Statistics/Tally.h"

#include <algorithm>

#include "Figures/HoleTally.h"

namespace Lark::Backend {

namespace {

JsonObject Count(Tally::Rounds rounds, int holesPerRound, Figures::HoleTally tally)
{
    bool const countsShortCourses = Tally::CountsShortCourses(rounds);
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
        if (round.HoleCount != holesPerRound || !round.IsComplete() || (round.IsOnShortCourse() && !countsShortCourses))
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

}

bool Tally::CountsShortCourses(Rounds rounds)
{
    auto const hasWhole = [&](bool isShort) {
        return std::ranges::any_of(
            rounds, [&](PlayedRound const& round) { return round.IsComplete() && round.IsOnShortCourse() == isShort; });
    };
    return hasWhole(/*isShort=*/true) && !hasWhole(/*isShort=*/false);
}

int Tally::HolesPerRound(Rounds rounds)
{
    int whole = 0;
    int wholeOnShortCourse = 0;
    int begun = 1;
    for (PlayedRound const& round : rounds) {
        if (round.Holes.empty())
            continue;
        begun = std::max(begun, round.HoleCount);
        if (int& longest = round.IsOnShortCourse() ? wholeOnShortCourse : whole; round.IsComplete())
            longest = std::max(longest, round.HoleCount);
    }
    return whole > 0 ? whole : wholeOnShortCourse > 0 ? wholeOnShortCourse : begun;
}

JsonObject Tally::OfRounds(Rounds rounds)
{
    int const holesPerRound = HolesPerRound(rounds);
    return Count(rounds, holesPerRound, Figures::HoleTally(holesPerRound));
}

JsonObject Tally::OfRound(Rounds round) { return Count(round, HolesPerRound(round), {}); }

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
