/*
 * Turns one round into an adjusted score, points and a differential, and a list of differentials
 * into a handicap index. Assess gets the course handicap from the index, spreads its strokes over
 * the holes, caps each hole and scales the sum by rating and slope. FindCounted and CalculateIndex
 * look up the same table by the number of differentials, so the ones marked are the ones averaged.
 * Nothing is kept between calls.
 */
#include "Backend/Handicaps/HandicapIndex.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <utility>

#include "Scoring/Handicap.h"

namespace Lark::Backend {

namespace {

constexpr double StandardSlope = 113;
constexpr double HighestIndex = 54;

// By the number of differentials: how many count, and what is taken off their average.
constexpr std::array<size_t, 21> Counted{0, 0, 0, 1, 1, 1, 2, 2, 2, 3, 3, 3, 4, 4, 4, 5, 5, 6, 6, 7, 8};
// The entries not listed are 0, so nothing is taken off from seven differentials on.
constexpr std::array<int, 21> Deduction{0, 0, 0, 2, 1, 0, 1};

// At most 20, the last position in both tables.
size_t RecentCount(std::vector<double> const& differentials)
{
    return std::min(differentials.size(), Counted.size() - 1);
}

double ToTenth(double value) { return std::round(value * 10) / 10; }

int StrokesReceived(PlayedRound const& round, PlayedHole const& hole, int courseHandicap)
{
    // A course can have the same stroke index twice.
    auto const harder = std::ranges::count_if(round.Holes, [&](PlayedHole const& other) {
        // A tie goes to the lower hole number, so that two holes never share a rank.
        return std::pair(other.StrokeIndex, other.Number) < std::pair(hole.StrokeIndex, hole.Number);
    });
    return Scoring::GetStrokesReceived(courseHandicap, int(harder) + 1, int(round.Holes.size()));
}

}

Assessment Assess(PlayedRound const& round, int parOfCourse, double index)
{
    bool const isNine = round.Holes.size() <= 9;
    int par = 0;
    for (PlayedHole const& hole : round.Holes)
        par += hole.Par;
    // A course of nine holes is rated for these, or as if they were played twice.
    int const parOfEighteen = !isNine ? par : parOfCourse > par ? parOfCourse : 2 * par;
    auto const handicap =
        Scoring::GetCourseHandicap(Scoring::ToDecimal(index), {Scoring::ToDecimal(round.CourseRating), round.Slope},
            {.NineHoles = isNine, .ParOfNine = par, .ParOfEighteen = parOfEighteen});
    double const rating = par + Scoring::GetRatingAbovePar(handicap);

    Assessment result;
    result.CourseHandicap = Scoring::GetPlayingHandicap(handicap, /*percentage=*/100);
    for (PlayedHole const& hole : round.Holes) {
        // A par 4 with one stroke received is capped at 7: a 9 counts 7 for 0 points, a 5 gives 2
        // points, and a hole not entered counts 5, also for 2 points.
        int const netDoubleBogey = hole.Par + StrokesReceived(round, hole, result.CourseHandicap) + 2;
        int const withoutResult = hole.Strokes == NotEntered ? netDoubleBogey - 2 : netDoubleBogey;
        int const strokes = hole.HasResult() ? std::min(hole.Strokes, netDoubleBogey) : withoutResult;
        result.AdjustedScore += strokes;
        result.Points.push_back(netDoubleBogey - strokes);
    }
    // With an index of 20, the missing nine adds 0.52 * 20 + 1.2 = 11.6.
    double const otherNine = isNine ? 0.52 * index + 1.2 : 0;
    result.Differential = ToTenth((result.AdjustedScore - rating) * StandardSlope / round.Slope + otherNine);
    return result;
}

std::vector<bool> FindCounted(std::vector<double> const& differentials)
{
    std::vector<size_t> bestFirst(RecentCount(differentials));
    std::iota(bestFirst.begin(), bestFirst.end(), 0);
    // Being stable, the sort prefers the newer of two equal differentials.
    std::ranges::stable_sort(bestFirst, {}, [&](size_t i) { return differentials[i]; });
    std::vector<bool> isCounted(differentials.size());
    for (size_t i = 0; i < Counted[bestFirst.size()]; ++i)
        isCounted[bestFirst[i]] = true;
    return isCounted;
}

std::optional<double> CalculateIndex(std::vector<double> const& differentials)
{
    size_t const recent = RecentCount(differentials);
    // This also keeps the division below from dividing by zero.
    if (Counted[recent] == 0)
        return std::nullopt;
    std::vector<bool> const isCounted = FindCounted(differentials);
    int64_t tenths = 0; // Whole numbers, as a half is rounded up.
    for (size_t i = 0; i < recent; ++i)
        tenths += isCounted[i] ? std::lround(differentials[i] * 10) : 0;
    // Of 18.4, 20.1 and 22.0 only the lowest counts: 184 tenths less 20 give 16.4.
    return std::min(std::round(double(tenths) / double(Counted[recent]) - 10 * Deduction[recent]) / 10, HighestIndex);
}

}
