#pragma once

#include "Lark/Results/Services/UserGameAPI.h"

namespace Lark::Results {

// For lists of ongoing rounds that the server can't be asked for: adds those that are on the phone to the known ones.
UserGameAPI::Rounds AddRoundsOnDevice(UserGameAPI::Rounds known, int64_t userId);

}
