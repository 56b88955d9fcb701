#pragma once

#include <string>
#include <string_view>

#include "Core/Record.h"

// What is typical for golfers of a handicap. Handicaps have the ordinary sign here: 18 is 18, plus 2 is -2.
namespace Lark::Statistics {

struct StatsObject;

enum class ComparisonType {
    ScoringAverage = 0,
    FairwayHits = 1,
    GreenHits = 2,
    Putting = 3,
    UpAndDowns = 4,
    Penalties = 5
};

// The norm of one statistic.
struct ComparisonStat {
    bool IsSmallBetter = false;
    bool IsRate = false; // From 0 to 1, shown as a percentage.
    float Min = 0;       // Of the typical range.
    float Max = 0;
    float Average = 0; // The value to beat.
    bool ShowDecimals = false;

    // A value that equals the average counts as better.
    bool IsInputBetterThanTarget(float value) const;
    // Compares both as a format such as "P0" or "N1" shows them.
    bool IsInputBetterThanRoundedTarget(float value, std::string_view format) const;

    static MemberTable const& Members();
};

// One end of a group's handicaps.
struct GroupRange {
    float Value = 0;
    bool HasValue = false;

    static MemberTable const& Members();
};

// The norms of a handicap group, or of one exact handicap. All zero stands for no group.
struct ComparisonData {
    int Order = 0; // The group's number.
    GroupRange GroupRangeMin;
    GroupRange GroupRangeMax;
    ComparisonStat StrokesPerRound;
    ComparisonStat FairwayHitRate;
    ComparisonStat GIRRate;
    ComparisonStat PuttsPerRound;
    ComparisonStat UpDowns;
    ComparisonStat Penalties;
    ComparisonStat RoundsPerYear;

    // The norms are those of 18 holes. Those of nine, if the record's figures per round are.
    ComparisonData For(StatsObject const& record) const;
    bool IsMatch(float myGroupVal) const; // Both ends belong to the group.
    std::string ToString() const;         // The range, for the user.

    static MemberTable const& Members();
};

// 9 or 18: what the record's figures per round are about. Nine holes count only where no round has more.
int HolesPerRound(StatsObject const& record);

}
