#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::ServerEvents {

void Start(Shell::Startup& app);

}
