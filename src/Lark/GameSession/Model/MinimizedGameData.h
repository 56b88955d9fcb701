#pragma once

#include <cstdint>

namespace Lark::GameSession {

// What is needed to reopen a game screen that the user has minimised.
struct MinimizedGameData {
    int64_t RoundId = 0;
    int64_t GroupId = 0;
    bool Spectator = false;
    bool IsOwnGroup = false; // Then the user goes back to the present one, should somebody have moved them.

    static MinimizedGameData Empty() { return {}; }

    friend bool operator==(MinimizedGameData const&, MinimizedGameData const&) = default;
};

}
