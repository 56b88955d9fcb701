/*
 * Entry point that sets up chat's services during the app's start.
 */
#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Chat {

void Start(Shell::Startup& app);

}
