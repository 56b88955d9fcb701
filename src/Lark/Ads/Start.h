/*
 * Declares the function that sets up advertising when the application starts.
 */
#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Ads {

void Start(Shell::Startup& app);

}
