/*
 * Decides whether a greeting rule fits a finished round and lists the terms that the rule can
 * show. The rules come from a packaged resource that is read once. Each is tested on its own, so
 * several can fit the same round, and IsApplicable() takes no account of Priority.
 */
#include "Lark/Achievements/Model/MotivationalRule.h"

#include <algorithm>
#include <cmath>

#include "Core/Json.h"
#include "Core/MemberTable.h"
#include "Stage/Resources.h"

namespace Lark::Achievements {

bool MotivationalRule::IsApplicable(UserRoundContext const& round) const
{
    bool const isRepeat = round.FullRound && round.CoursePlayCount > 1;
    switch (Type) {
    case RuleType::CompareToAverage: {
        // The average is rounded first, so the difference is a whole number. With 86 strokes and
        // an average of 83.7 it is 2, which fits a rule from 1 to 3.
        double const difference = round.StrokeCount - double(std::nearbyint(round.AverageScore));
        return difference >= MinValue && difference <= MaxValue;
    }
    case RuleType::CourseRecord:
        // The round id separates a record from a tie: at an equal score, the round that holds the
        // best is the record and any other round ties it.
        return isRepeat && round.StrokeCount <= round.CourseBest && round.CourseBestRoundId == round.RoundId;
    case RuleType::TiedCourseRecord:
        return isRepeat && round.StrokeCount == round.CourseBest && round.CourseBestRoundId != round.RoundId;
    case RuleType::AllTimeBest:
        return round.FullRound && round.StrokeCount <= round.AllTimeBest && round.AllTimeBestRoundId == round.RoundId;
    case RuleType::FirstTime:
        return round.FullRound && round.CoursePlayCount == 1;
    default:
        return false;
    }
}

std::vector<std::string> MotivationalRule::Variations() const
{
    std::vector<std::string> terms;
    // A count of 0 or less still gives one term, Prefix + 0, so the list is never empty.
    for (int i = 0; i < std::max(VariationCount, 1); ++i)
        terms.push_back(Prefix + std::to_string(i));
    return terms;
}

MotivationalRuleSet const& MotivationalRuleSet::Packaged()
{
    using namespace Stage::Resources;
    static auto const rules = Json::Read<MotivationalRuleSet>(Read(Find("MotivationalRules.json"))).Value();
    return rules;
}

EnumNames const& NamesOf(RuleType)
{
    using enum RuleType;
    static EnumNames const names{
        {"None", None},
        {"CompareToAverage", CompareToAverage},
        {"CourseRecord", CourseRecord},
        {"TiedCourseRecord", TiedCourseRecord},
        {"AllTimeBest", AllTimeBest},
        {"FirstTime", FirstTime},
    };
    return names;
}

MemberTable const& MotivationalRule::Members()
{
    static auto const table = MemberTable::Of<MotivationalRule>({
        Field<&MotivationalRule::Type>(),
        Field<&MotivationalRule::VariationCount>(),
        Field<&MotivationalRule::Prefix>(),
        Field<&MotivationalRule::Priority>(),
        Field<&MotivationalRule::MinValue>(),
        Field<&MotivationalRule::MaxValue>(),
    });
    return table;
}

MemberTable const& MotivationalRuleSet::Members()
{
    static auto const table = MemberTable::Of<MotivationalRuleSet>({
        Field<&MotivationalRuleSet::Rules>(),
    });
    return table;
}

}
