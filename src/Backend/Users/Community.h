#pragma once

#include "Backend/Api.h"

namespace Lark::Backend {

// How two golfers relate to each other, from the first one's view.
JsonObject ShowRelation(Database& database, int64_t userId, int64_t targetId);

bool HasBlocked(Database& database, int64_t userId, int64_t targetId);

// When the caller gives up the account: nobody is asked for friendship any more.
void LeaveCommunity(Request& request);

}
