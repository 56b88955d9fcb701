#pragma once

#include "Core/Record.h"

namespace Lark::Handicaps {

// How far a player's handicap round has come.
enum class WHSRoundStatus {
    NONE = 0,
    MARKED = 1,
    RETURNED = 2,
    CALCULATED = 3,
    CALCULATION_FAILED = 4,
    NO_RETURN = 5,
    NO_RETURN_FAILED = 6,
    RETURN_FAILED = 7,
    TOGGLED_ON = 8,
};

EnumNames const& NamesOf(WHSRoundStatus);

}
