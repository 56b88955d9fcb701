#pragma once

#include "Core/Result.h"
#include "Core/Task.h"

namespace Lark::Shell {
class CurrentUser;
}

namespace Lark::Handicaps {

// Saves the handicap in the signed-in user's profile, which must be loaded. After an error, which CurrentUser has shown,
// the profile has its former handicap.
Task<ErrorPtr> SaveOwnHandicap(Shell::CurrentUser& currentUser, float newHcp);

}
