#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::App {

// Starts every feature, in the order in which they need each other.
void StartServices(Shell::Startup& app);

}
