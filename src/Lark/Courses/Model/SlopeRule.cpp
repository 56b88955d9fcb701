/*
 * Converts slope rules to and from text; reading compares with what ConvertToString writes, so
 * both directions share one spelling.
 */
#include "Lark/Courses/Model/SlopeRule.h"

namespace Lark::Courses::SlopeRuleUtils {

SlopeRule ConvertToSlopeRule(std::string_view text)
{
    for (auto const rule : {SlopeRule::US, SlopeRule::EU, SlopeRule::WHS_PHCP}) {
        if (text == ConvertToString(rule))
            return rule;
    }
    // The loop leaves WHS out, as its own text ends here too.
    return SlopeRule::WHS;
}

std::string ConvertToString(SlopeRule rule)
{
    switch (rule) {
    case SlopeRule::US:
        return "US";
    case SlopeRule::EU:
        return "EU";
    case SlopeRule::WHS_PHCP:
        return "WHS_PHCP";
    default:
        return "WHS";
    }
}

}
