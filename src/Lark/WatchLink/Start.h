/*
 * Declares the startup step that adds the watch link.
 */
#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::WatchLink {

void Start(Shell::Startup& app);

}
