#pragma once

#include "Core/Error.h"

namespace Lark::Account {

// If the server or the way to it is at fault, and nothing that was entered, tells the user and returns true.
bool TryShowNoConnection(ErrorPtr const& error);

}
