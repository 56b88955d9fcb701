#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Courses {

void Start(Shell::Startup& app);

}
