#pragma once

#include <cstdint>

#include "Backend/Json.h"

// What golfers write is kept as it came, and read by the phones of others, which take a value of another kind for null.
// So each kind of record has a standard one, with all the members that clients read.
namespace Lark::Backend {

// Stands for any number of 64 bits. Other whole numbers stand for those of 32.
inline constexpr int64_t AnyId = INT64_MAX;

// Whether a value may stand in the place of the standard one. A date stands for any date, "left|right" for one of these
// words, and a list for any whose items are like its first. Members may be null or missing, and others may hold anything.
// No list has more than 2000 items, and no text more than 10,000 bytes.
bool IsLike(Json const& value, Json const& standard);

}
