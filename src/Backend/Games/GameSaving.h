#pragma once

#include "Backend/Games/Games.h"

namespace Lark::Backend {

// Takes a whole game or parent event from a phone, and returns it as it is stored then. A negative id makes a new one,
// as a round of `parentId` if that isn't 0, unless the device has sent that id before. Only what the phone has changed
// is applied, so sending the same again changes nothing (docs/games.md).
Game SaveGame(Request& request, int64_t id, Json sent, int64_t parentId = 0);

// The calling device has got the version, and may send a change of it. Which one it works on is known only once it names
// one, as an answer may get lost.
void HoldVersion(Request const& request, int64_t gameId, int64_t version);
void LeaveOlderVersions(Request const& request, int64_t gameId, int64_t version);
// For the start of the server: no phone asks for a game any more that was over months ago.
void LeaveVersionsOfOldGames(Database& database);

}
