#pragma once

#include "Backend/Json.h"

namespace Lark::Backend {

// Joins the changes of two clients who began with the same record. What only one of them changed is taken from that one;
// where both did, `theirs` wins. Items of lists are told apart by their "Id" or "UserId".
Json MergeChanges(Json const& base, Json const& theirs, Json const& current);

// Clients write out all members that they know. What `theirs` lacks was added by a newer version, and stays as it was.
void KeepUnknown(Json const& base, Json& theirs);

}
