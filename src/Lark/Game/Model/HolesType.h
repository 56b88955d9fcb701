#pragma once

#include "Core/Record.h"

namespace Lark::Game {

// Which holes of a course are played.
enum class HolesType { Front9 = 0, Full18 = 1, Back9 = 2 };

EnumNames const& NamesOf(HolesType);

// A group can start anywhere: after the last hole of its round it goes on at the first.
namespace HolesTypeExtensions {

int HoleCount(HolesType type);
bool Includes(HolesType type, int holeNumber);
int GetNextHole(HolesType type, int holeNumber);
int GetPreviousHole(HolesType type, int holeNumber);
int GetAdjustedLastHole(HolesType type, int startHole); // The last one for a group that begins at the start hole.

// Whether it is one of the last holes of a group, whose results are kept back.
bool IsHidden(HolesType type, int holeNumber, int startHole, int numOfHiddenHoles);

int ConvertToBack9(HolesType type, int hole); // On the back nine, hole 3 is hole 12.
int Convert(HolesType type, int hole); // Wraps a running hole count to a hole of the course: 20 becomes 2.

}

}
