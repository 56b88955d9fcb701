/*
 * Holds one lookup table for each enum, pairing texts with values. The overload is picked by the
 * argument's type alone, so callers may pass any value of the enum. Each table is built on the
 * first call and then shared, and lists every enumerator.
 */
#include "Lark/Game/Model/HitTypes.h"

#include "Core/EnumNames.h"

namespace Lark::Game {

EnumNames const& NamesOf(FairwayHitType)
{
    static EnumNames const names{
        {"", FairwayHitType::NotEntered},
        {"left", FairwayHitType::Left},
        {"fairway", FairwayHitType::Fairway},
        {"right", FairwayHitType::Right},
    };
    return names;
}

EnumNames const& NamesOf(GreenHitType)
{
    static EnumNames const names{
        {"", GreenHitType::NotEntered},
        {"left", GreenHitType::Left},
        {"right", GreenHitType::Right},
        {"short", GreenHitType::Short},
        {"long", GreenHitType::Long},
        {"hit", GreenHitType::Hit},
    };
    return names;
}

EnumNames const& NamesOf(UnplayedHole)
{
    static EnumNames const names{
        {"", UnplayedHole::No},
        {"decided", UnplayedHole::Decided},
        {"shared", UnplayedHole::Shared},
    };
    return names;
}

}
