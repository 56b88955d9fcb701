#pragma once

#include <string>
#include <vector>

#include "Core/Task.h"
#include "Lark/Setup/Services/RoundLosses.h"

namespace Lark::Setup {

struct ChangeQuestion {
    std::string Headline; // Empty for the usual one.
    std::string Text; // With a text it is asked in any case.
    std::vector<int64_t> Removed = {}; // On purpose. They are named only if they have played.
};

// Edits the current round. If its players lose something by that, the golfer is told what, and can keep it: then this is
// false, and nothing has changed.
Task<bool> ChangeRound(RoundEdit edit, ChangeQuestion question = {});

// For a question: a line for each of them, below a heading. Empty if there are none.
std::string Describe(Game::GameEvent const& game, RoundRecord::Losses const& losses);

}
