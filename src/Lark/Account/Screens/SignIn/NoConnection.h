#pragma once

#include "Core/Error.h"

namespace Lark::Account {

// True when the error says that there is no connection. Then the user has been told.
bool TryShowNoConnection(ErrorPtr const& error);

}
