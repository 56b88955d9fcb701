/*
 * Declares the call that sets up the statistics at startup.
 */
#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Statistics {

void Start(Shell::Startup& app);

}
