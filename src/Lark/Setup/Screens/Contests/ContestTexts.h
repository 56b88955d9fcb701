#pragma once

#include <string>
#include <string_view>

#include "Lark/Setup/Model/Contest.h"

namespace Lark::Setup::ContestTexts {

std::string Name(ContestType type);
std::string_view Icon(ContestType type);
std::string Result(Contest contest, double value); // In the user's units; empty where nothing is measured.

}
