#pragma once

#include <cstdint>

namespace Lark::Stage {
struct Color;
}

// The two sides that an event may have. A player's is their SuperTeam.
namespace Lark::Tournaments::Sides {

inline constexpr int64_t Red = 1;
inline constexpr int64_t Blue = 2;

Stage::Color GetColor(int64_t sideId);

}
