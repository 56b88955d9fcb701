#pragma once

#include "Backend/Games/Games.h"

// A Red-vs-Blue event is stored like a game without rounds. Each of its rounds is a game that names it as its parent.
namespace Lark::Backend {

std::vector<int64_t> ChildIds(Database& database, int64_t parentId); // In the order in which they were added.

// The summaries that an event and its games give of each other.
JsonArray ShowChildren(Database& database, Game const& event);
Json ShowParent(Database& database, Game const& game); // Null without one.

// Raises the version of the game's parent, whose summary of it has changed. Clients then fetch the parent again.
void TouchParent(Database& database, Game const& game);

}
