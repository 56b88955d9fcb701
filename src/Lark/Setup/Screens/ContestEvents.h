#pragma once

#include "Core/Event.h"
#include "Lark/Game/Model/Contest.h"

namespace Lark::Setup {

enum class ContestHoleState { Unavailable = 0, Available = 1, Selected = 2 };

// What the rows of the contest set-up tell the screen around them.
namespace ContestEvents {

inline Event<Game::ContestType, int /*holeNumber*/, bool /*isSelected*/> OnContestHoleSelected;
inline Event<> OnContestHolesOpened; // At every step while a list of holes opens or closes.

}

}
