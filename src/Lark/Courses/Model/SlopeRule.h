#pragma once

#include <string>
#include <string_view>

namespace Lark::Courses {

// How a country turns a handicap index into a playing handicap.
enum class SlopeRule { US = 0, EU = 1, WHS = 2, WHS_PHCP = 3 };

// Games carry the rule as text.
namespace SlopeRuleUtils {

SlopeRule ConvertToSlopeRule(std::string_view text); // WHS for unknown text.
std::string ConvertToString(SlopeRule rule);

}

}
