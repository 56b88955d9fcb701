#pragma once

#include "Core/Error.h"

namespace Lark::Account {

// If the error means that there is no connection, tells the user and returns true.
bool TryShowNoConnection(ErrorPtr const& error);

}
