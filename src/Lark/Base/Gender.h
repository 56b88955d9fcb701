#pragma once

#include "Core/Record.h"

namespace Lark {

enum class Gender { unknown = 0, male = 1, female = 2, other = 3 };

EnumNames const& NamesOf(Gender);

}
