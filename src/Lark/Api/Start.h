/*
 * Declares the startup step that registers the API layer's services.
 */
#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Api {

void Start(Shell::Startup& app);

}
