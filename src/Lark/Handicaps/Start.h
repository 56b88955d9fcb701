/*
 * Declares one function, which takes the application's Startup object by reference.
 */
#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Handicaps {

void Start(Shell::Startup& app);

}
