/*
 * Pairs the states of a handicap round with names spelled exactly like the enumerators.
 */
#include "Lark/Handicaps/Model/WHSRoundStatus.h"

#include "Core/EnumNames.h"

namespace Lark::Handicaps {

EnumNames const& NamesOf(WHSRoundStatus)
{
    // A status added to the enum needs a row here too, as nothing derives the names from it.
    static EnumNames const names{
        {"NONE", WHSRoundStatus::NONE},
        {"MARKED", WHSRoundStatus::MARKED},
        {"RETURNED", WHSRoundStatus::RETURNED},
        {"CALCULATED", WHSRoundStatus::CALCULATED},
        {"CALCULATION_FAILED", WHSRoundStatus::CALCULATION_FAILED},
        {"NO_RETURN", WHSRoundStatus::NO_RETURN},
        {"NO_RETURN_FAILED", WHSRoundStatus::NO_RETURN_FAILED},
        {"RETURN_FAILED", WHSRoundStatus::RETURN_FAILED},
        {"TOGGLED_ON", WHSRoundStatus::TOGGLED_ON},
    };
    return names;
}

}
