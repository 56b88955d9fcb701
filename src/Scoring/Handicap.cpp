#include "Scoring/Handicap.h"

#include <algorithm>
#include <cmath>

namespace Lark::Scoring {

static constexpr int Tenth = Stroke / 10;
static constexpr int NeutralSlope = 113;
static constexpr int64_t PartsPerStroke = int64_t(2) * NeutralSlope * Stroke;

// No eighteen holes are rated below this, and no nine above.
static constexpr int LowestRatingOfEighteen = 44 * Stroke;

static constexpr int HighestDecimal = 999 * Stroke;
static constexpr int HighestSlope = 999;
static constexpr int HighestPercentage = 999;

int ToDecimal(double value)
{
    if (std::isnan(value))
        return 0;
    return int(std::lround(std::clamp(value * Stroke, -double(HighestDecimal), double(HighestDecimal))));
}

static int RoundHalfUp(int64_t value, int64_t unit)
{
    int64_t const doubled = 2 * value + unit;
    int64_t const quotient = doubled / (2 * unit);
    return int(quotient - (doubled % (2 * unit) < 0 ? 1 : 0));
}

// Twice the strokes by which the holes played are rated above their par, so that half a course stays whole.
static int64_t GetDoubledDifference(int rating, CourseTerms const& terms)
{
    bool const ratedForNine = rating < LowestRatingOfEighteen;
    if (terms.Rule == SlopeRule::US) {
        // This rule compares the tees played, not the course with its par.
        if (terms.LowestCourseRating <= 0)
            return 0;
        int64_t const difference = rating - terms.LowestCourseRating;
        return terms.NineHoles == ratedForNine ? 2 * difference : ratedForNine ? 4 * difference : difference;
    }
    if (terms.ParOfEighteen <= 0)
        return 0;
    if (terms.NineHoles && ratedForNine)
        return 2 * (int64_t(rating) - int64_t(terms.ParOfNine) * Stroke);
    int64_t const difference = int64_t(rating) * (ratedForNine ? 2 : 1) - int64_t(terms.ParOfEighteen) * Stroke;
    return terms.NineHoles ? difference : 2 * difference;
}

CourseHandicap GetCourseHandicap(int handicap, Rating rating, CourseTerms const& terms)
{
    bool const hasSlope = terms.UseSlope && rating.Slope > 0;
    CourseHandicap result;
    handicap = std::clamp(handicap, -HighestDecimal, HighestDecimal);
    if (terms.NineHoles)
        handicap = RoundHalfUp(handicap, 2 * Tenth) * Tenth; // Half of it, to one decimal.
    result.FromSlope = 2 * int64_t(handicap) * (hasSlope ? std::min(rating.Slope, HighestSlope) : NeutralSlope);
    if (terms.UseSlope && rating.Course > 0)
        result.FromRating = GetDoubledDifference(std::min(rating.Course, HighestDecimal), terms) * NeutralSlope;
    result.RatingInFull = terms.Rule == SlopeRule::WHS_PHCP;
    return result;
}

double GetRatingAbovePar(CourseHandicap const& handicap) { return double(handicap.FromRating) / PartsPerStroke; }

bool IsLower(CourseHandicap const& left, CourseHandicap const& right)
{
    return left.FromSlope + left.FromRating < right.FromSlope + right.FromRating;
}

int GetPlayingHandicap(CourseHandicap const& handicap, int percentage)
{
    int const whole = 100;
    return GetTeamPlayingHandicap({&handicap, 1}, {&whole, 1}, percentage);
}

int GetTeamPlayingHandicap(std::span<CourseHandicap const> lowestFirst, std::span<int const> shares, int percentage)
{
    percentage = std::clamp(percentage, 0, HighestPercentage);
    int64_t total = 0;
    for (size_t i = 0; i < std::min(lowestFirst.size(), shares.size()); ++i) {
        CourseHandicap const& handicap = lowestFirst[i];
        int64_t const allowed =
            handicap.FromSlope * percentage + handicap.FromRating * (handicap.RatingInFull ? 100 : percentage);
        total += allowed * std::clamp(shares[i], 0, HighestPercentage);
    }
    return RoundHalfUp(total, PartsPerStroke * 100 * 100);
}

int GetStrokesReceived(int playingHandicap, int rank, int holes)
{
    // Everybody receives the whole rounds of strokes, the hardest holes the rest. Below scratch this leaves the strokes
    // that are given back on the easiest holes.
    int rounds = playingHandicap / holes;
    int rest = playingHandicap % holes;
    if (rest < 0) {
        rest += holes;
        --rounds;
    }
    return rounds + (rank <= rest ? 1 : 0);
}

}
