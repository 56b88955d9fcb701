#pragma once

#include "Backend/Games/Games.h"

namespace Lark::Backend {

// Takes a whole game or parent event from a phone, and returns it as it is stored then. A negative id makes a new one,
// as a round of `parentId` if that isn't 0, unless the device has sent that id before. Only what the phone has changed
// is applied, so sending the same again changes nothing (docs/games.md).
Game SaveGame(Request& request, int64_t id, Json sent, int64_t parentId = 0);

}
