/*
 * Declares the one call that adds the settings services to a startup.
 */
#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Settings {

void Start(Shell::Startup& app);

}
