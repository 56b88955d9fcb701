/*
 * Declares the function that sets up the results services at startup.
 */
#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Results {

void Start(Shell::Startup& app);

}
