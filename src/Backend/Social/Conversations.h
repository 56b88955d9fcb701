#pragma once

#include "Backend/Api.h"

namespace Lark::Backend {

// The chat of a game as the caller sees it, or null while it has none.
Json ShowGameConversation(Request const& request, int64_t gameId);

// When the caller gives up the account.
void LeaveConversations(Request& request);

}
