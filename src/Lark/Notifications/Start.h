#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Notifications {

void Start(Shell::Startup& app);

}
