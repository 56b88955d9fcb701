#pragma once

#include "Core/Record.h"

namespace Lark::Game {

// Which holes of a course are played.
enum class HolesType { Front9 = 0, Full18 = 1, Back9 = 2 };

EnumNames const& NamesOf(HolesType);

}
