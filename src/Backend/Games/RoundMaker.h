#pragma once

#include "Backend/World.h"

namespace Lark::Backend {

// Lets the golfers of the world play with their friends: rounds of the last year and a half, one of today that is still
// going on, and one to come.
void PlayRounds(World& world);

}
