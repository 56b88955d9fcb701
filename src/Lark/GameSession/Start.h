/*
 * Registers the game service at startup and connects its listeners.
 */
#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::GameSession {

void Start(Shell::Startup& app);

}
