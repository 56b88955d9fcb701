#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "Core/Task.h"

// The questions before a tournament or a Red-vs-Blue event is deleted for all its players.
namespace Lark::Tournaments::TournamentDeletion {

// True once it is deleted, false when the user backs out. Not called after an error, which is shown, nor when the user
// goes to a round instead. May be empty.
using OnDone = std::function<void(bool isDeleted)>;

// Offers to remove only the round, on the screen whose route is `roundRoute` and the round's id.
Task<> OfferChoice(std::string roundRoute, int64_t roundId, int64_t eventId, OnDone onDone);
Task<> Confirm(int64_t eventId, OnDone onDone);

}
