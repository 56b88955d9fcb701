#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Shell {

// The shell starts in steps, since the features in between need one step and are needed by the next.
void StartDevice(Startup& app); // Configuration, logs, display, time and focus.
void Start(Startup& app); // Routes, the current user, and the services that take loaders, gates and links.
void StartPrompts(Startup& app); // Updates, what is new, maintenance breaks.
void StartLoading(Startup& app); // Runs the loaders and opens the launch link, so it comes last.

}
