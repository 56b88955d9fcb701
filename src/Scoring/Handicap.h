#pragma once

#include <cstdint>
#include <span>

namespace Lark::Scoring {

enum class SlopeRule { US = 0, EU = 1, WHS = 2, WHS_PHCP = 3 };

// Handicaps and course ratings are decimals and are kept as such: 12.7 is 127000. In here they have the ordinary sign,
// 18 is 18 and a plus handicap is negative.
inline constexpr int Stroke = 10000;

int ToDecimal(double value);

struct Rating {
    int Course = 0; // 0 or less: not rated.
    int Slope = 0;

    bool operator==(Rating const&) const = default;
};

// What a course handicap depends on besides the golfer and the tee.
struct CourseTerms {
    SlopeRule Rule = SlopeRule::WHS;
    bool UseSlope = true; // Else the handicap itself is played.
    bool NineHoles = false;
    int ParOfNine = 0;     // Of the holes played, when there are nine.
    int ParOfEighteen = 0; // 0: not known.
    int LowestCourseRating = 0;
};

// The strokes that a golfer receives on a course before any allowance, exact. The slope is divided by 113, so a stroke
// has that many parts; the course rating is kept apart because one rule leaves it out of the allowance.
struct CourseHandicap {
    int64_t FromSlope = 0;
    int64_t FromRating = 0;
    bool RatingInFull = false;
};

CourseHandicap GetCourseHandicap(int handicap, Rating rating, CourseTerms const& terms);

double GetRatingAbovePar(CourseHandicap const& handicap); // Of the holes played.

bool IsLower(CourseHandicap const& left, CourseHandicap const& right);

// Rounded once, here, to the nearest whole; a half goes up: 10.5 is 11, plus 1.5 is plus 1.
int GetPlayingHandicap(CourseHandicap const& handicap, int percentage);

// A team that plays one ball: `shares` are the percentages of its players, the lowest handicap first.
int GetTeamPlayingHandicap(std::span<CourseHandicap const> lowestFirst, std::span<int const> shares, int percentage);

// Strokes received on the hole that is the rank-th hardest (from 1) of `holes`. They add up to the playing handicap.
int GetStrokesReceived(int playingHandicap, int rank, int holes);

}
