#pragma once

#include "Backend/Games/Games.h"

// A Red-vs-Blue event is stored like a game without rounds. Each of its rounds is a game that names it as its parent.
namespace Lark::Backend {

std::vector<int64_t> ChildIds(Database& database, int64_t parentId); // In the order in which they are played.

void MakeRoundOf(Database& database, int64_t parentId, Game& game); // Stores all but its record.

// The summaries that an event and its games give of each other.
JsonArray ShowChildren(Database& database, Game const& event);
Json ShowParent(Database& database, Game const& game); // Null without one.

// Gives the round of an event's game its "State", and its "Order" in the event.
void MarkRoundsOfEvent(Database& database, Game const& game, JsonArray& rounds);

// Tells, in each player's "SuperTeam", whether they have a match or scores in one of the event's rounds.
void MarkPlayersInRounds(Database& database, Game const& event, JsonArray& players);

// Whether the game is a round of an event that isn't over. The captain can still change its matches, with their scores.
bool IsMatchUnderWay(Game const& game);

// Once the event has scores, `changed`, its next record, keeps the sides of its players.
void KeepSides(Database& database, Game const& event, JsonObject& changed);

// Call it once the event is stored. Rounds without scores follow every change of its players, and those under way
// only take newcomers. Whoever changes sides or leaves loses the match. All rounds follow the event's name, and when it
// gets private.
void PassOnPlayers(Database& database, Game& event, JsonObject const& former);

// Call it when a game has been changed or removed. Rounds of an event are named in the order in which they are played.
void NumberRounds(Database& database, Game& round);

// Raises the version of the game's parent, whose summary of it has changed. Clients then fetch the parent again.
void TouchParent(Database& database, Game const& game);

}
