/*
 * Works out chart scales, changes, counts and season figures from a list of rounds, without
 * keeping any state. ChangeInLastYear, SeasonStart and the widget's choice of rounds depend on the
 * order of the list; the counts don't.
 */
#include "Lark/Handicaps/Model/HandicapHistory.h"

#include <algorithm>
#include <cmath>
#include <vector>
#include <ranges>

namespace Lark::Handicaps {

namespace HandicapHistory {

namespace {

auto RangeOf(Rounds rounds)
{
    return std::ranges::minmax(
        rounds | std::views::transform([](WHSRound const& round) { return Shown(round.HCPNew); }));
}

// Indexes have one decimal, so a span that is whole but for a float's error stays whole.
float WholeSpan(float lowest, float highest) { return std::ceil(std::round((highest - lowest) * 10) / 10); }

}

ChartScale PageScale(Rounds rounds)
{
    auto const [lowest, highest] = RangeOf(rounds);
    auto const span = WholeSpan(lowest, highest);
    // Indexes from 12.3 to 18.1 have a span of 6, which gives an axis from 10 to 19 with a step of
    // 1. The minimum keeps the step from being 0 when the span is small.
    return {.Origin = std::nearbyint(lowest - 2), .Size = span + 3, .Step = std::max(1, int(std::nearbyint(span / 5)))};
}

ChartScale WidgetScale(Rounds rounds)
{
    // A span's first() must not be asked for more rounds than there are.
    auto const [lowest, highest] = RangeOf(rounds.first(std::min<std::size_t>(rounds.size(), 7)));
    auto const size = WholeSpan(lowest, highest) + 2;
    return {.Origin = std::nearbyint(lowest - 1), .Size = size, .Step = int(std::ceil(size / 4))};
}

std::optional<float> ChangeInLastYear(Rounds rounds, DateTime now)
{
    // Starts with the oldest round, so the first hit is the earliest one in the last twelve
    // months. Going from 18.4 to 16 gives -2.4.
    for (auto const& round : rounds | std::views::reverse) {
        if (round.TeeTime.Time >= now.AddMonths(-12))
            return Shown(rounds.front().HCPNew) - Shown(round.HCPNew);
    }
    return std::nullopt;
}

int CountPlayedToHandicap(Rounds rounds)
{
    return int(std::ranges::count_if(
        rounds, [](WHSRound const& round) { return Shown(round.ScoreDifferential) <= Shown(round.HCPOld); }));
}

int CountInYear(Rounds rounds, int year)
{
    return int(std::ranges::count(rounds, year, [](WHSRound const& round) { return round.TeeTime.Time.Year(); }));
}

std::string SeasonStart(Rounds rounds, int year)
{
    auto const yearOf = [](WHSRound const& round) { return round.TeeTime.Time.Year(); };
    // The first match is the latest round before the year, because the list starts with the
    // newest.
    auto const last = std::ranges::find_if(rounds, [&](WHSRound const& round) { return yearOf(round) < year; });
    if (last != rounds.end() && last->HCPNew)
        return last->HandicapAfterRoundFormatted();
    // Without an index from before, the year's earliest round decides, by its index before play if
    // that is known.
    auto const first = std::ranges::find(rounds.rbegin(), rounds.rend(), year, yearOf);
    if (first == rounds.rend())
        return "-";
    if (first->HCPOld)
        return first->HandicapBeforeRoundFormatted();
    return first->HCPNew ? first->HandicapAfterRoundFormatted() : "-";
}

int SumOfStrokes(WHSRound const& round)
{
    int sum = 0;
    for (auto const& hole : round.HoleScores)
        sum += hole.Strokes;
    return sum;
}

}

}
