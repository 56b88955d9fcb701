/*
 * Declares the function that adds this part's service to the application.
 */
#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Setup {

void Start(Shell::Startup& app);

}
