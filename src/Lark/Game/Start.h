/*
 * Declares the function that hooks the game code into the app's startup.
 */
#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Game {

void Start(Shell::Startup& app);

}
