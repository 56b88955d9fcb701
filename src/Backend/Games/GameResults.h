#pragma once

#include "Backend/Games/Games.h"

// Scores and contest results.
namespace Lark::Backend {

class LocalIds;

// For what a phone sends on its own, because it was just entered: each replaces what is there. Returns those that stay
// in place of what was sent, as the phone didn't know them.
JsonArray WriteResults(Request const& request, Game const& game, ResultKind kind, JsonArray const& results);

// For those inside a whole game, where most are old news: each only fills an empty place. The exception are results
// under negative ids, which have no other way to come: they replace what the same phone has sent before.
void FillResults(
    Request const& request, Game const& game, ResultKind kind, JsonArray const& results, LocalIds const& ids);

// The game's results are numbered in the order in which they are written; 0 stands for none.
int64_t LatestChange(Database& database, int64_t gameId);

// Those written after the change `since`, withdrawn ones too. All of them if the game has no such change.
JsonArray ReadNewResults(Database& database, int64_t gameId, ResultKind kind, int64_t since);

}
