#pragma once

#include "Core/Task.h"

namespace Lark::Tournaments {

// What a change of format costs an event that is under way. Groups that have scores are never reset.
struct FormatLosses {
    bool Groups = false;
    bool Scores = false;
};

Task<bool> Confirm(FormatLosses losses); // True at once if there are none.

void ExplainFixedFormat(); // Groups that have scores don't fit the new one.

}
