#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Lark/Achievements/Model/MotivationalRule.h"

namespace Lark::Storage {
class AppData;
}

namespace Lark::Achievements {

// Chooses the term of the greeting after a round: among the variations that fit best, one of those shown least. The
// counts survive a restart. Its text may have a {0} for the golfer's first name.
class MotivationalEngine {
public:
    // Faulty rules are reported to the crash reporter and left out.
    explicit MotivationalEngine(
        Storage::AppData& appData, std::vector<MotivationalRule> rules = MotivationalRuleSet::Packaged().Rules);

    std::optional<std::string> Pick(UserRoundContext const& round); // Nullopt when no rule fits.
    // Whatever the round was: PickSingle("RS_Motivational_Neutral_"). Its count is saved with the next Pick.
    std::optional<std::string> PickSingle(std::string_view prefix);

private:
    std::optional<std::string> TakeLeastShown(std::vector<MotivationalRule> const& rules);

    Storage::AppData& _appData;
    std::vector<MotivationalRule> _rules;
    std::map<std::string, int> _showCounts; // By term.
};

}
