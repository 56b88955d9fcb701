/*
 * Declares the function that starts accounts on the caller's Startup object.
 */
#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Account {

void Start(Shell::Startup& app);

}
