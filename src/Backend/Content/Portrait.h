#pragma once

#include <cstdint>
#include <string>

namespace Lark::Backend {

// Draws an invented person as a PNG. The same number gives the same person.
std::string DrawPortrait(uint32_t number);

}
