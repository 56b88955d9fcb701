#pragma once

#include <map>
#include <string>

#include "Core/Task.h"

// Which statistics the signed-in user collects during a round.
namespace Lark::Statistics::StatsCollection {

using Settings = std::map<std::string, bool>; // By the name of the user record's field.

// Stores those that differ and refreshes the current game. The user is told if the server rejects them.
Task<> Save(Settings settings);

// Gives the user's player in the current game the record's settings, so that the next hole follows them.
void ApplyToCurrentGame();

}
