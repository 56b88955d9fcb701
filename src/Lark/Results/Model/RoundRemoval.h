#pragma once

#include <cstdint>

namespace Lark::Results {

// How the user has agreed to remove a round.
struct RoundRemoval {
    int64_t EventId = 0;
    bool IsForAll = false;
    int64_t NewCreatorId = 0;
    int64_t HiddenRoundId = 0; // To be taken out of the user's history alone. 0 to leave the game, or delete it.
};

}
