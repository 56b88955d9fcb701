#pragma once

#include "Core/Task.h"

namespace Lark::Shell {

// Ends the session, also without a network, which leads to the sign-in. Blocks the screen meanwhile.
Task<> LogOut();

}
