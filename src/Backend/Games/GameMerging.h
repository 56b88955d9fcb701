#pragma once

#include "Backend/Games/Games.h"

namespace Lark::Backend {

// Joins the changes that two phones have made to one game, whose record was `base` for the one that has `sent` its own,
// and is `current` on the server. The sender's choices stand; what the other has chosen makes way where both together
// would be no game that can be played (docs/games.md).
JsonObject MergeGame(
    Database& database, Game const& game, JsonObject const& base, JsonObject const& sent, JsonObject const& current);

// Gives groups tee times and numbers of their own, once it is certain which ones `merged` has.
void ScheduleGroups(JsonObject const& base, JsonObject const& sent, JsonObject const& current, JsonObject& merged);

}
