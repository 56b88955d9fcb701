#pragma once

#include "Backend/Games/Games.h"

namespace Lark::Backend {

// Joins the changes that two phones have made to one game, whose record was `base` for the one that has `sent` its own,
// and is `current` on the server. The sender's choices stand; what the other has chosen makes way where both together
// would be no game that can be played.
JsonObject MergeGame(
    Database& database, Game const& game, JsonObject const& base, JsonObject const& sent, JsonObject const& current);

// Takes formats out of `sent`, with their groups and teams, that its phone has chosen for an event too late: they would
// dissolve a group that has finished, or a round of the tournament is over, whose total can't add strokes to points.
void KeepFixedFormats(Database& database, Game const& game, JsonObject const& base, JsonObject& sent);

// Gives groups tee times and numbers of their own, once it is certain which ones `merged` has.
void ScheduleGroups(JsonObject const& base, JsonObject const& sent, JsonObject const& current, JsonObject& merged);

}
