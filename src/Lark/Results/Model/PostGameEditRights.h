#pragma once

#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Results {

// What a golfer may still change of a closed round.
struct PostGameEditRights {
    static constexpr int EditCutoffYear = 2021;
    enum class Reason { None, Organizer, TooOld, Ended, Competition, CreatorOnly };

    static PostGameEditRights For(Game::GameEvent const& game, Game::EventRoundPtr const& round, int64_t userId);

    bool CanEditScores = false;
    bool CanEditGame = false;
    bool CanDelete = false;
    Reason WhyNot = Reason::None; // One explanation for all that is refused.
};

}
