#pragma once

#include <string>
#include <string_view>

#include "Lark/Game/Model/Contest.h"

namespace Lark::Setup::ContestTexts {

std::string Name(Game::ContestType type);
std::string_view Icon(Game::ContestType type);
std::string Result(Game::Contest contest, double value); // In the user's units; empty where nothing is measured.

}
