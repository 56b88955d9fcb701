#pragma once

#include "Core/Task.h"

namespace Lark::Tournaments {

// What a change of format costs an event that is under way.
struct FormatLosses {
    bool Groups = false;
    bool Scores = false;
};

Task<bool> Confirm(FormatLosses losses); // True at once if there are none.

}
