#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Analytics {

void StartCrashReports(Shell::Startup& app); // Before the shell, whose router reports to it.
void Start(Shell::Startup& app);

}
