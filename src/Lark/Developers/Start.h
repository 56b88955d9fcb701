/*
 * Declares the entry point that adds the developer tools at startup.
 */
#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Developers {

void Start(Shell::Startup& app);

}
