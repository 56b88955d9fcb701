#pragma once

#include "Backend/Games/Games.h"
#include "Backend/World.h"

namespace Lark::Backend {

// Lets the golfers of the world play with their friends: the known golfer two seasons, the others fewer rounds. She also has
// a round to come, and a friend on the course.
void PlayRounds(World& world);

// Stores a game from MakeGame in which everybody has played that many holes, as golfers of their handicaps do. Groups
// that have played all holes are closed.
void PlayHoles(World& world, Game game, int holesPlayed);

}
