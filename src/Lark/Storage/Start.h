/*
 * Declares the step that registers the storage services at startup.
 */
#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Storage {

void Start(Shell::Startup& app);

}
