/*
 * Declares the function that registers the achievement services at startup.
 */
#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Achievements {

void Start(Shell::Startup& app);

}
