/*
 * Declares the entry point through which the startup sets up the maps.
 */
#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Maps {

void Start(Shell::Startup& app);

}
