#pragma once

#include <string>
#include <string_view>

#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Tournaments {

enum class RoundStatus {
    NoAssignedGroup = 0,
    NotStarted = 1,
    StartingTomorrow = 2,
    Open = 3,
    Scoring = 4,
    Finished = 5
};

// How a round of a tournament or of a Red-vs-Blue event stands for the signed-in user.
struct UserRoundStatus {
    RoundStatus Status = RoundStatus::NoAssignedGroup;
    Game::RoundGroupPtr Group; // The user's, or null.
    int DaysLeft = 0;
    bool IsScored = false; // By whichever group.
    bool OnlyOrganises = false; // The others have their groups, and the user waits for none.

    static UserRoundStatus Resolve(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);

    bool IsGroupClosed() const { return Group && Group->Status == Game::RoundGroupStatus::Closed; }
    bool IsPlayable() const
    {
        return (Status == RoundStatus::Open || Status == RoundStatus::Scoring) && !IsGroupClosed();
    }
    bool OnlyWatches() const; // Unless the user may edit.
    std::string_view Name() const; // For analytics.
    std::string Text() const;
};

}
