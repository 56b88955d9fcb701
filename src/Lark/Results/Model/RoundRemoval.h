#pragma once

#include <cstdint>

namespace Lark::Results {

// How the user has agreed to remove a round.
struct RoundRemoval {
    int64_t EventId = 0;
    bool IsForAll = false;
    int64_t NewCreatorId = 0;
};

}
