#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/EnumNames.h"
#include "Core/Record.h"

namespace Lark::Achievements {

// The facts of a finished round. Unknown figures and ids are -1.
struct UserRoundContext {
    int StrokeCount = 0; // To par in a round that isn't full, whose average is then 0.
    float AverageScore = 0;
    int AllTimeBest = -1;
    int CourseBest = -1;
    bool FullRound = false;
    int CoursePlayCount = -1;
    int64_t RoundId = 0;
    int64_t AllTimeBestRoundId = -1;
    int64_t CourseBestRoundId = -1;
};

enum class RuleType { None, CompareToAverage, CourseRecord, TiedCourseRecord, AllTimeBest, FirstTime };
EnumNames const& NamesOf(RuleType);

// When a greeting fits a round. Its variations are the terms Prefix + 0, Prefix + 1 and so on.
struct MotivationalRule {
    RuleType Type = RuleType::None;
    int VariationCount = 1;
    std::string Prefix = "RS_Motivational_";
    float Priority = 0; // The highest wins.
    int MinValue = 0; // For CompareToAverage: strokes more than the rounded average, both inclusive.
    int MaxValue = 0;

    bool IsApplicable(UserRoundContext const& round) const;
    std::vector<std::string> Variations() const;

    static MemberTable const& Members();
};

struct MotivationalRuleSet {
    std::vector<MotivationalRule> Rules;

    static MotivationalRuleSet const& Packaged(); // resources/MotivationalRules.json
    static MemberTable const& Members();
};

}
