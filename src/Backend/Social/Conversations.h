#pragma once

#include "Backend/Games/Games.h"

namespace Lark::Backend {

// The chat of a game as the caller sees it, or null while it has none.
Json ShowGameConversation(Request const& request, int64_t gameId);

// Passes a change of the game's players or of its name on to its chat, if it has one.
void FollowGame(Request& request, Game const& game, JsonObject const& former);

// When the caller gives up the account. The pictures and films that they have sent go, too.
void LeaveConversations(Request& request);

}
