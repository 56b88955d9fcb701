#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Social {

void Start(Shell::Startup& app);

}
