/*
 * Hole arithmetic for front nine, back nine and full rounds. The first and the last hole of a type
 * yield its hole count, the range test and the steps that wrap around at either end, and the
 * functions that depend on a start hole build on these steps.
 */
#include "Lark/Game/Model/HolesType.h"

#include "Core/EnumNames.h"

namespace Lark::Game {

EnumNames const& NamesOf(HolesType)
{
    static EnumNames const names{
        {"f9", HolesType::Front9},
        {"18", HolesType::Full18},
        {"b9", HolesType::Back9},
    };
    return names;
}

namespace HolesTypeExtensions {

static int FirstHole(HolesType type) { return type == HolesType::Back9 ? 10 : 1; }

static int LastHole(HolesType type) { return type == HolesType::Front9 ? 9 : 18; }

int HoleCount(HolesType type) { return LastHole(type) - FirstHole(type) + 1; }

bool Includes(HolesType type, int holeNumber) { return holeNumber >= FirstHole(type) && holeNumber <= LastHole(type); }

int GetNextHole(HolesType type, int holeNumber)
{
    return holeNumber == LastHole(type) ? FirstHole(type) : holeNumber + 1;
}

int GetPreviousHole(HolesType type, int holeNumber)
{
    return holeNumber == FirstHole(type) ? LastHole(type) : holeNumber - 1;
}

int GetAdjustedLastHole(HolesType type, int startHole) { return GetPreviousHole(type, startHole); }

bool IsHidden(HolesType type, int holeNumber, int startHole, int numOfHiddenHoles)
{
    // Walks backwards from the group's last hole: a full round from hole 5 with three hidden holes
    // visits 4, 3 and 2.
    int hidden = GetAdjustedLastHole(type, startHole);
    for (int i = 0; i < numOfHiddenHoles && i < HoleCount(type); ++i) {
        if (hidden == holeNumber)
            return true;
        hidden = GetPreviousHole(type, hidden);
    }
    return false;
}

int ConvertToBack9(HolesType type, int hole) { return type == HolesType::Back9 && hole < 10 ? hole + 9 : hole; }

int Convert(HolesType type, int hole)
{
    hole = ConvertToBack9(type, hole);
    // Takes off one lap at most: hole 12 becomes 3 on the front nine, and 20 becomes 11 on the
    // back nine.
    return hole > LastHole(type) ? hole - HoleCount(type) : hole;
}

}

}
