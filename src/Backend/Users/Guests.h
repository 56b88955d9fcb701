#pragma once

#include <cstdint>
#include <string>

#include "Backend/Database.h"
#include "Backend/Json.h"

// Players without an account, whom somebody has entered by hand. Their record is what the next round begins with.
namespace Lark::Backend {

int64_t AddGuest(Database& database, Json const& player);

// The guest of this address in the games that the caller plays or has made, or 0: strangers learn nothing. A family may share
// the address, so that only the first name tells who is meant. It may be empty.
int64_t FindGuest(Database& database, std::string const& email, std::string const& firstName);

// Nobody but those who play with them looks after a guest's handicap, so a correction holds from now on. Members keep their
// own.
void CorrectGuest(Database& database, int64_t userId, double handicap);

}
